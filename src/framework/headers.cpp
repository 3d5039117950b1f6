// Empty: it gives the precompiled headers of the game a target to belong to.
