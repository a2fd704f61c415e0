import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { backgroundAttrs } from './background.ts'
import { type DeckPage, shownBases } from './deck-page.ts'
import { holderNodes } from './holders.ts'
import type { PageContext } from './page-context.ts'
import { contentNodes } from './page-nodes.ts'

export interface BaseIds {
  readonly master_id: string
  readonly layout_id: string
}

interface WrittenMaster {
  readonly id: string
  readonly node: NodeJson
  /** the content of its layout container, to which layouts are added as slides need them */
  readonly layouts: NodeJson[]
}

/**
 * The masters and layouts that slides are made from. The engine shows their objects on every slide that
 * refers to them; a slide that hides them refers to a copy without any.
 */
export class BasePages {
  readonly #contextOf: (page: DeckPage) => PageContext
  readonly #masters = new Map<string, WrittenMaster>()
  readonly #layoutIds = new Map<string, string>()

  constructor(contextOf: (page: DeckPage) => PageContext) {
    this.#contextOf = contextOf
  }

  /** The master and layout of a slide, which are written with the first slide that has them. Empty ones without a slide. */
  idsFor(slide?: DeckPage): BaseIds {
    const layout = slide?.base
    const shown = slide ? shownBases(slide) : []
    const showsLayout = layout !== undefined && shown.includes(layout)
    const master = this.#master(
      layout?.base,
      shown.some(({ level }) => level === 'master'),
    )
    const key = `${master.id} ${layout?.part} ${showsLayout}`
    let id = this.#layoutIds.get(key)
    if (id === undefined) {
      id = `layout-${this.#layoutIds.size + 1}`
      this.#layoutIds.set(key, id)
      master.layouts.push(this.#pageNode('layout', id, layout, showsLayout))
    }
    return { master_id: master.id, layout_id: id }
  }

  /** All masters with their layouts, once `idsFor` was called for each slide. */
  get nodes(): NodeJson[] {
    return Array.from(this.#masters.values(), ({ node }) => node)
  }

  #master(page: DeckPage | undefined, showsObjects: boolean): WrittenMaster {
    const key = `${page?.part} ${showsObjects}`
    let master = this.#masters.get(key)
    if (!master) {
      const id = `master-${this.#masters.size + 1}`
      const layouts: NodeJson[] = []
      const node = this.#pageNode('master', id, page, showsObjects)
      node.content!.push({ type: 'layout_container', content: layouts })
      master = { id, node, layouts }
      this.#masters.set(key, master)
    }
    return master
  }

  #pageNode(
    type: 'master' | 'layout',
    id: string,
    page: DeckPage | undefined,
    showsObjects: boolean,
  ): NodeJson {
    const context = page && this.#contextOf(page)
    return {
      type,
      attrs: { id } satisfies SlideAttrsJson<typeof type>,
      content: [
        {
          type: `${type}_background`,
          attrs: context ? backgroundAttrs(context) : {},
        },
        {
          type: `${type}_content_container`,
          content: context
            ? [...(showsObjects ? contentNodes(context) : []), ...holderNodes(context)]
            : [],
        },
      ],
    }
  }
}
