import { attempt } from '../../attempt.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { PageEntry } from '../deck-document.ts'
import type { DeckSource, PageSource } from '../page-source.ts'
import { readRole } from '../shapes/shape-role.ts'
import type { LookSource } from '../text/text-color.ts'
import { TextStyles } from '../text/text-styles.ts'
import { contentElement, shapeElements } from './page-elements.ts'
import { readPage, type StoredPage } from './stored-page.ts'
import { themeElement } from './theme-element.ts'

export interface StoredMaster {
  readonly id: number
  readonly page: StoredPage
  readonly texts: PageEntry['texts']
  readonly styles: TextStyles
  /** Masters for titles start from another one. */
  readonly base?: StoredMaster
}

/**
 * The masters of a deck. Slides may show theirs in colours of their own: each set of colours makes a master
 * of the modern file, where a theme has them.
 */
export class MasterPages {
  readonly #deck: DeckSource
  readonly #masters = new Map<number, StoredMaster>()
  readonly #looks = new Map<string, LookSource>()
  /** by kind, master and colours */
  readonly #parts = new Map<string, string>()

  constructor(deck: DeckSource) {
    this.#deck = deck
    const { document, stored, parents, budget } = deck
    const pages = document.masters.flatMap(({ id, partNumber, texts }) => {
      const record = stored.part(partNumber)
      const page = record && attempt('A master', () => readPage(record, budget))
      if (page) parents.add(page.shapes)
      return page ? [{ id, page, texts }] : []
    })
    // Masters that start from no other one (their `masterId` is 0) come first, as the others are read on top of them.
    for (const { id, page, texts } of pages.sort((a, b) => a.page.masterId - b.page.masterId)) {
      const base = this.#masters.get(page.masterId)
      const styles = base?.styles ?? new TextStyles(page.records, document.environment)
      this.#masters.set(id, { id, page, texts, styles, base })
    }
  }

  /** The master of a slide, or any for one that names none. */
  masterOf({ masterId }: StoredPage): StoredMaster | undefined {
    return this.#masters.get(masterId) ?? this.#masters.values().next().value
  }

  /** One object for all pages with the same colours. */
  lookFor(page: StoredPage, master: StoredMaster | undefined): LookSource {
    const colors = colorsOf(page, master)
    const key = colors.join()
    let look = this.#looks.get(key)
    if (!look) {
      look = { colors, fonts: this.#deck.document.fonts }
      this.#looks.set(key, look)
    }
    return look
  }

  /**
   * The part of the layout for slides of this master, which is written when it is first asked for. Only masters for titles
   * have something to show there.
   */
  layoutFor(master: StoredMaster, look: LookSource): string {
    const { base } = master
    return this.#partOf('sldLayout', master, look, source => {
      const target = this.#masterPart(base ?? master, look)
      this.#deck.file.relate(source.part, { type: 'slideMaster', target, external: false })
      return base ? contentOf(master, source) : contentElement(undefined, [], source)
    })
  }

  #masterPart(master: StoredMaster, look: LookSource): string {
    return this.#partOf('sldMaster', master, look, source => {
      const target = `${source.part}.theme`
      this.#deck.file.add(target, themeElement(look.colors))
      this.#deck.file.relate(source.part, { type: 'theme', target, external: false })
      return contentOf(master, source)
    })
  }

  #partOf(
    kind: 'sldLayout' | 'sldMaster',
    master: StoredMaster,
    look: LookSource,
    write: (source: PageSource) => XmlElement,
  ): string {
    const key = `${kind} ${master.id} ${look.colors.join()}`
    let part = this.#parts.get(key)
    if (part === undefined) {
      part = `ppt/${kind}${this.#parts.size + 1}.xml`
      this.#parts.set(key, part)
      const { styles, texts, page, base } = master
      const content = write({ deck: this.#deck, part, look, styles, texts })
      const showMasterSp = base && !page.showsMaster ? 0 : undefined
      this.#deck.file.add(part, makeElement(`p:${kind}`, { showMasterSp }, [content]))
    }
    return part
  }
}

/** Frames for the content of slides aren't seen. */
function contentOf({ page }: StoredMaster, source: PageSource): XmlElement {
  const seen = page.shapes.filter(shape => !readRole(shape).placeholder)
  const background = page.hasMasterBackground && page.masterId ? undefined : page.background
  return contentElement(background, shapeElements(seen, source), source)
}

/** Title masters may leave their colours to the one below. */
function colorsOf(page: StoredPage, master: StoredMaster | undefined): readonly string[] {
  if (!master || (!page.hasMasterColors && page.colors.length > 0)) return page.colors
  return colorsOf(master.page, master.base)
}
