#define main Toon
