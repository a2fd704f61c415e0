/** "item-select" as `itemSelect`. */
type CamelCase<Name extends string> = Name extends `${infer First}-${infer Rest}`
  ? `${First}${Capitalize<CamelCase<Rest>>}`
  : Name

/**
 * The names of a component's events, for its `emits`. Events have hyphens in their names; the type has
 * camel case, because the types of the listeners are made of it: `onItemSelect`.
 */
export function eventNames<Name extends string>(...names: Name[]): CamelCase<Name>[] {
  return names as string[] as CamelCase<Name>[]
}
