import type { Node } from '#office/model/nodes/node.ts'
import type { RenderTarget } from '#office/model/rendering/render-spec.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import { DrawPlugin } from '../core/draw/draw-plugin.ts'

/** The blocks of the body come one by one, and tables among them row by row; everything else comes whole. */
export class DocumentDrawPlugin extends DrawPlugin {
  override filterContentProgressiveRenderable(node: Node): boolean {
    return node.is('EditArea')
  }

  override filterSteppable(node: Node): boolean {
    return node.is('Table')
  }
}

const progressiveKinds: Readonly<Partial<Record<RenderTarget, readonly KindName[]>>> = {
  editor: ['SlideContainer'],
  viewer: [
    'MasterContainer',
    'LayoutContainer',
    'Master',
    'Layout',
    'Slide',
    'MasterContentContainer',
    'LayoutContentContainer',
    'SlideContentContainer',
  ],
}

/** A viewer draws groups of more objects than that in slices, too: else the page wouldn't answer meanwhile. */
const largeGroup = 20

/** A viewer has all slides at once, still empty, unless there are more: then they come in slices, too. */
const longDeck = 300

/** An editor gets its slides one by one, a viewer the objects on them too. */
export class PresentationDrawPlugin extends DrawPlugin {
  override filterContentProgressiveRenderable(node: Node): boolean {
    const target = this.getDrawTarget()
    if (target === 'viewer' && node.is('ObjectGroup')) return node.childCount > largeGroup
    if (target === 'viewer' && node.is('SlideContainer')) return node.childCount > longDeck
    return progressiveKinds[target]?.some(kind => node.is(kind)) ?? false
  }

  /**
   * Whose content a viewer doesn't show: the empty paragraph of a shape without a text, speaker's notes, and the placeholders
   * of masters and layouts, which are only seen in copies and drawn when one is made.
   */
  protected override filterUnseen(node: Node): boolean {
    if (this.getDrawTarget() !== 'viewer') return false
    if (node.is('AbstractShape')) return node.type.hasNoText(node)
    return node.is('MasterModeHolder') || node.is('Note')
  }

  /** The first slides of a deck are shown while the others are read. */
  protected override filterReplaceable(node: Node): boolean {
    const isList = node.is('MasterContainer') || node.is('SlideContainer')
    return this.getDrawTarget() === 'viewer' && isList
  }
}
