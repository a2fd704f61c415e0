/** "item-select" as `itemSelect`. */
type CamelCase<Name extends string> = Name extends `${infer First}-${infer Rest}`
  ? `${First}${Capitalize<CamelCase<Rest>>}`
  : Name

/**
 * The names of a component's events, for its `emits`. They are written with hyphens, but the types
 * of a component must name its listeners the way they are written: `onItemSelect`.
 */
export function eventNames<Name extends string>(...names: Name[]): CamelCase<Name>[] {
  return names as string[] as CamelCase<Name>[]
}
