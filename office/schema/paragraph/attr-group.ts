import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { mixinGetter, mixinGetterValue } from '#office/model/mixins/mixin.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { TypeClass } from '../type-class.ts'

/** What the members are called that tell of a group, such as `cssAttrs`, `cssAttrList` and `defaultCssAttrs`. */
interface MemberNames<Specs extends string, Names extends string, Empty extends string> {
  readonly specs: Specs
  /** of the attributes */
  readonly names: Names
  /** the values of a node that has none of its own */
  readonly empty: Empty
}

type Members<Specs extends string, Names extends string, Empty extends string> = {
  readonly [K in Specs]: AttrMap
} & { readonly [K in Names]: readonly string[] } & { readonly [K in Empty]: AttrValues }

/**
 * Adds a group of attributes to a class of node types, with members that tell of the group alone. Derived types may
 * override the member with the specs; the others follow.
 */
export function AttrGroup<
  B extends TypeClass,
  Specs extends string,
  Names extends string,
  Empty extends string,
>(
  Base: B,
  attrs: AttrMap,
  { specs, names, empty }: MemberNames<Specs, Names, Empty>,
): B & TypeClass<NodeType & Members<Specs, Names, Empty>> {
  const specsOf = (type: NodeType): AttrMap => Reflect.get(type, specs)

  class AttrGroupType extends Base {
    override get attrs(): AttrMap {
      return { ...super.attrs, ...specsOf(this) }
    }

    override getFreezeList(): string[] {
      return [specs, names, empty, ...super.getFreezeList()]
    }
  }
  mixinGetterValue(AttrGroupType, specs, attrs)
  mixinGetter(AttrGroupType, names, function () {
    return Object.keys(specsOf(this))
  })
  mixinGetter(AttrGroupType, empty, function () {
    return AttrSpec.emptyAttrs(specsOf(this))
  })
  return AttrGroupType as B & TypeClass<NodeType & Members<Specs, Names, Empty>>
}
