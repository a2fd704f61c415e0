import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { mixinGetter, mixinGetterValue } from '#office/model/mixins/mixin.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { TypeClass } from './type-class.ts'

/** What the members are called that describe a group, such as `cssAttrs`, `cssAttrList` and `defaultCssAttrs`. */
interface MemberNames<Specs extends string, Names extends string, Empty extends string> {
  readonly specs: Specs
  /** of the attributes */
  readonly names: Names
  /** the values of a node that has none of its own */
  readonly empty: Empty
}

type Described<Specs extends string, Names extends string, Empty extends string> = TypeClass<
  NodeType & { readonly [K in Specs]: AttrMap } & { readonly [K in Names]: readonly string[] } & {
    readonly [K in Empty]: AttrValues
  }
>

/**
 * Adds members to a class of node types that describe a group of attributes: some of the nodes' own, or those of records in
 * them, such as lists. Derived types may override the member with the specs; the others follow.
 */
export function DescribedGroup<
  B extends TypeClass,
  Specs extends string,
  Names extends string,
  Empty extends string,
>(
  Base: B,
  attrs: AttrMap,
  { specs, names, empty }: MemberNames<Specs, Names, Empty>,
): B & Described<Specs, Names, Empty> {
  class DescribedGroupType extends Base {
    /** The members are worked out once, when the type is made. */
    override getFreezeList(): string[] {
      return [specs, names, empty, ...super.getFreezeList()]
    }
  }
  mixinGetterValue(DescribedGroupType, specs, attrs)
  mixinGetter(DescribedGroupType, names, function () {
    return Object.keys(Reflect.get(this, specs))
  })
  mixinGetter(DescribedGroupType, empty, function () {
    return AttrSpec.emptyAttrs(Reflect.get(this, specs))
  })
  return DescribedGroupType as B & Described<Specs, Names, Empty>
}

/** Gives nodes a group of attributes, and their type the members that describe it. */
export function AttrGroup<
  B extends TypeClass,
  Specs extends string,
  Names extends string,
  Empty extends string,
>(
  Base: B,
  attrs: AttrMap,
  members: MemberNames<Specs, Names, Empty>,
): B & Described<Specs, Names, Empty> {
  const Group: B = DescribedGroup(Base, attrs, members)
  class AttrGroupType extends Group {
    override get attrs(): AttrMap {
      return { ...super.attrs, ...Reflect.get(this, members.specs) }
    }
  }
  return AttrGroupType as B & Described<Specs, Names, Empty>
}
