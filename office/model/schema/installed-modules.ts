/*
 * The modules that install members on nodes, fragments, slices and schemas (`installed-members.ts` here
 * and in nodes/ say which). Every schema loads them, so whoever has a node has all of its members.
 */
export {}
