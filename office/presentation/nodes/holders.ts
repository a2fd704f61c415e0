import type { PartialTransform } from '#office/drawing/math/transform-record.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { heirHolder, mergeHolderPlace, sourceHolder } from '../inheritance/holder.ts'
import type { HolderTypeName } from '../slides/holder-match.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { linkedBoxAttrs, SimpleTextBoxType } from './boxes.ts'
import { optionalTransformAttr, transformAttr } from './transform-attr.ts'

/** What tells one kind of placeholders from the others. */
interface HolderKind {
  /** answers to "TitleHolder", and on a master also to "TitleMasterHolder" */
  readonly name: string
  readonly holderType: HolderTypeName
  /** where such a holder lies when nothing says so, in px of the slide */
  readonly transform: PartialTransform
}

const holderKinds = {
  title: {
    name: 'Title',
    holderType: 'title',
    transform: { left: 35, top: 45, width: 890, height: 60 },
  },
  sub_title: {
    name: 'SubTitle',
    holderType: 'sub_title',
    transform: { left: 35, top: 130, width: 890, height: 60 },
  },
  body: {
    name: 'Body',
    holderType: 'body',
    transform: { left: 35, top: 130, width: 890, height: 350 },
  },
  page_number: {
    name: 'PageNum',
    holderType: 'page_num',
    transform: { left: 898, top: 490, width: 50, height: 40 },
  },
  date_time: {
    name: 'DateTime',
    holderType: 'date_time',
    transform: { left: 35, top: 490, width: 100, height: 40 },
  },
} satisfies Record<string, HolderKind>

export type HolderKindName = keyof typeof holderKinds
export const holderKindNames = Object.keys(holderKinds) as readonly HolderKindName[]

/** A placeholder: masters define it, layouts arrange it and slides fill it. */
export abstract class HolderType extends SimpleTextBoxType {
  abstract get kind(): HolderKind

  get isHolder(): boolean {
    return true
  }

  get holderType(): HolderTypeName {
    return this.kind.holderType
  }

  override get groupable(): boolean {
    return false
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, {
      SELF_START: { set_holder_type: node => node.setState('holder_type', this.holderType) },
    })
  }

  override mergeTransform(node: Node): number {
    return mergeHolderPlace(node)
  }
}

export abstract class MasterHolderType extends HolderType {
  get isMasterHolder(): boolean {
    return true
  }

  /** Of masters and layouts, whose placeholders aren't seen behind slides. */
  get isMasterModeHolder(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, sourceHolder)
  }

  /** What the layout's holders of the same kind answer to. */
  get layoutHolderTypeCheckKey(): string {
    return `is${this.kind.name}LayoutHolder`
  }

  override get attrs(): AttrMap {
    return { ...linkedBoxAttrs, transform: transformAttr(this.kind.transform) }
  }
}

export const holderAttrs = {
  /** tells the holders of one kind apart */
  type_id: AttrSpec.empty,
} satisfies AttrMap

/** Without a place of its own, such a holder lies where the one lies that it inherits from. */
function inheritingAttrs({ transform }: HolderKind): AttrMap {
  return { ...linkedBoxAttrs, ...holderAttrs, transform: optionalTransformAttr(transform) }
}

export abstract class LayoutHolderType extends HolderType {
  get isLayoutHolder(): boolean {
    return true
  }

  get isMasterModeHolder(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, heirHolder)
    registerUpdates(map, this, sourceHolder)
  }

  override get attrs(): AttrMap {
    return inheritingAttrs(this.kind)
  }
}

export abstract class SlideHolderType extends HolderType {
  get isSlideHolder(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, heirHolder)
  }

  override get attrs(): AttrMap {
    return inheritingAttrs(this.kind)
  }
}

const levels = { master: MasterHolderType, layout: LayoutHolderType, slide: SlideHolderType }

export type HolderLevel = keyof typeof levels

/** The type of the holders of a kind on a master, a layout or a slide. */
export function holderTypeClass(level: HolderLevel, kindName: HolderKindName): NodeTypeClass {
  const kind: HolderKind = holderKinds[kindName]
  const levelName = level.charAt(0).toUpperCase() + level.slice(1)
  const Level: typeof HolderType = levels[level]
  return class extends Level {
    static getSelfPropertyName(): readonly string[] {
      return [`${kind.name}Holder`, `${kind.name}${levelName}Holder`]
    }

    override get kind(): HolderKind {
      return kind
    }
  }
}
