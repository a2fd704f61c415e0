/*
 * Turns a table of keys, parts and aliases into a base class for configuration items. The
 * accessors are built twice from the same table: the mapped types derive their names and value
 * types, and the function at the end puts methods of those names on the prototype. A cast is all
 * that joins the two, so a naming rule must change in both places. The methods hold no state: they
 * pass the key or part name on to the item they are called on.
 */
import { type ChartConfigClass, ChartConfigItem } from './config-item.ts'
import type { ConfigKey, ConfigKeys } from './config-keys.ts'
import type { ConfigListPart, ConfigPart, ConfigParts } from './config-parts.ts'

/** Called with true it gives the stored value, null where there is none. */
export interface ConfigGetter<T> {
  (raw?: false): T
  (raw: boolean): T | null
}

type KeyValue<Key> = Key extends ConfigKey<infer T> ? T : never
type PartItem<Part> = Part extends ConfigPart<infer Item> ? Item : never
type Aliases<Keys> = Readonly<Record<string, keyof Keys>>

type Getters<Keys> = {
  readonly [Name in keyof Keys & string as `get${Capitalize<Name>}`]: ConfigGetter<
    KeyValue<Keys[Name]>
  >
}
type Setters<Keys> = {
  readonly [Name in keyof Keys & string as `set${Capitalize<Name>}`]: (
    value: KeyValue<Keys[Name]> | null | undefined,
  ) => boolean
}
type PartGetters<Parts> = {
  /**
   * A name mapped to `never` drops out of the type, which matches the loop below that skips list
   * parts.
   */
  readonly [Name in keyof Parts & string as Parts[Name] extends ConfigListPart
    ? never
    : `get${Capitalize<Name>}`]: () => PartItem<Parts[Name]> | undefined
}
type PartMakers<Parts> = {
  readonly [Name in keyof Parts & string as Parts[Name] extends ConfigListPart
    ? never
    : `ensure${Capitalize<Name>}`]: (raw?: unknown) => PartItem<Parts[Name]>
}
/**
 * Gives each alias the entry of the key it points to, so that `Getters` and `Setters` can be
 * reused for aliases.
 */
type AliasedKeys<Keys, Names extends Aliases<Keys>> = { [Alias in keyof Names]: Keys[Names[Alias]] }

type DefinedItem<Keys, Parts, Names extends Aliases<Keys>> = ChartConfigItem &
  Getters<Keys> &
  Setters<Keys> &
  Getters<AliasedKeys<Keys, Names>> &
  Setters<AliasedKeys<Keys, Names>> &
  PartGetters<Parts> &
  PartMakers<Parts>

/**
 * `Omit` takes away the general `keys` and `parts`, to be declared again with their exact types.
 * It loses the construct signature as well, hence the `new` below.
 */
interface DefinedClass<Keys, Parts, Names extends Aliases<Keys>>
  extends Omit<typeof ChartConfigItem, 'keys' | 'parts'> {
  new (...args: ConstructorParameters<ChartConfigClass>): DefinedItem<Keys, Parts, Names>
  readonly keys: Keys
  readonly parts: Parts
}

/**
 * The base of an item's class, made from the table of what the item holds. A key `color` gives it
 * `getColor` and `setColor`, a part `title` `getTitle` (what is there) and `ensureTitle` (made when
 * missing). An alias is a second name for a key's two accessors.
 */
export function defineConfigItem<
  Keys extends ConfigKeys = Record<never, never>,
  Parts extends ConfigParts = Record<never, never>,
  Names extends Aliases<Keys> = Record<never, never>,
>(
  configName: string,
  schema: { readonly keys?: Keys; readonly parts?: Parts; readonly aliases?: Names },
): DefinedClass<Keys, Parts, Names> {
  const keys: ConfigKeys = schema.keys ?? {}
  const parts: ConfigParts = schema.parts ?? {}
  const aliases: Readonly<Record<string, PropertyKey>> = schema.aliases ?? {}

  class DefinedItemClass extends ChartConfigItem {
    static override readonly configName = configName
    static override readonly configList = namesOf(keys)
    static override readonly subConfigList = namesOf(parts)
    static override readonly keys = keys
    static override readonly parts = parts
  }

  // Pairs of accessor name and stored key. With a key `color` and an alias `tint` for it, they are
  // `color, color` and `tint, color`, so `getTint` reads `color`.
  const names = [...Object.keys(keys).map(key => [key, key] as const), ...Object.entries(aliases)]
  for (const [name, key] of names) {
    // A plain function, not an arrow: `this` has to be the item that the accessor is called on.
    define(DefinedItemClass, 'get', name, function (raw) {
      return this.getValue(key as string, raw === true)
    })
    define(DefinedItemClass, 'set', name, function (value) {
      return this.setValue(key as string, value)
    })
  }
  for (const [name, part] of Object.entries(parts)) {
    // The presence of the property decides, not its value.
    if ('isList' in part) continue
    define(DefinedItemClass, 'get', name, function () {
      return this.getSubConfig(name)
    })
    define(DefinedItemClass, 'ensure', name, function (raw) {
      return this.ensureSubConfig(name, raw)
    })
  }
  return DefinedItemClass as unknown as DefinedClass<Keys, Parts, Names>
}

function namesOf(record: object): readonly string[] | null {
  const names = Object.keys(record)
  return names.length ? names : null
}

function define(
  itemClass: typeof ChartConfigItem,
  verb: 'get' | 'set' | 'ensure',
  name: string,
  accessor: (this: ChartConfigItem, value?: unknown) => unknown,
): void {
  // Only the first letter changes, as with `Capitalize` in the types: `xAxis2` gives `getXAxis2`.
  const accessorName = `${verb}${name.charAt(0).toUpperCase()}${name.slice(1)}`
  Object.defineProperty(itemClass.prototype, accessorName, {
    value: accessor,
    writable: true,
    configurable: true,
  })
}
