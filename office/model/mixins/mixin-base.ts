/**
 * Any class that a mixin can build on. With an intersection, `typeof Base & MixinBase<Members>`, it also
 * tells the types of members that are installed on the class later.
 */
// biome-ignore lint/suspicious/noExplicitAny: TypeScript takes only a constructor of `any[]` for a mixin's
export type MixinBase<T extends object = object> = abstract new (...args: any[]) => T
