/** Any class, abstract ones included. */
export type AnyClass<T extends object = object> = abstract new (...args: never[]) => T

interface NamingClass {
  getSelfPropertyName(): string | readonly string[] | null | undefined
}

/** Per class, the names of the class and its ancestors; one that adds none shares its parent's set. */
const namesByClass = new WeakMap<object, ReadonlySet<string>>()

/**
 * Whether the class or one of its ancestors declares `name` in a static `getSelfPropertyName`. By this, `is('Css')` is true
 * of every type that derives from `CssMarkType`.
 */
export function hasSelfPropertyName(type: object, name: string): boolean {
  return namesOf(type).has(name)
}

function namesOf(type: object): ReadonlySet<string> {
  const known = namesByClass.get(type)
  if (known) return known

  const parent: unknown = Object.getPrototypeOf(type)
  const inherited = typeof parent === 'function' ? namesOf(parent) : undefined
  const names = declaresNames(type)
    ? new Set([...(inherited ?? []), ...[type.getSelfPropertyName() ?? []].flat().filter(Boolean)])
    : (inherited ?? new Set<string>())
  namesByClass.set(type, names)
  return names
}

function declaresNames(type: object): type is NamingClass {
  return Object.hasOwn(type, 'getSelfPropertyName')
}
