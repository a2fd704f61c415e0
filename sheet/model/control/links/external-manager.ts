import mitt from 'mitt'
import type { ExternalValue } from '../../workbook/features.ts'
import type { ExternalLinksJson, LinkJson } from '../../workbook/links-json.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import {
  ExternalWorkbook,
  type LinkChanges,
  type LinkedWorkbook,
  type LinkInfo,
} from './external-workbook.ts'

type ExternalEvents = {
  external_changed: { readonly linkId: string; readonly info: LinkInfo | null }
}

/** The workbooks from which formulas of this one read. Their values are kept here, so it shows without them. */
export class ExternalManager {
  readonly #events = mitt<ExternalEvents>()
  #links = new Map<string, ExternalWorkbook>()

  init(json: ExternalLinksJson | null | undefined): void {
    if (!json) return
    this.#links = new Map(
      json.entry.map(([linkId, link]) => [linkId, this.createExternalLink(linkId, link)]),
    )
  }

  /** The info is null for a link that was removed, or of which nothing is read. */
  onExternalChanged(handler: (linkId: string, info: LinkInfo | null) => void): void {
    this.#events.on('external_changed', ({ linkId, info }) => handler(linkId, info))
  }

  /** Only makes the link: `getOrCreateExternalModel` and `init` also keep it here. */
  createExternalLink(linkId: string, json?: LinkJson): ExternalWorkbook {
    return new ExternalWorkbook(json, () => this.#announce(linkId))
  }

  getOrCreateExternalModel(linkId: string): ExternalWorkbook {
    let link = this.#links.get(linkId)
    if (!link) {
      link = this.createExternalLink(linkId)
      this.#links.set(linkId, link)
      this.#announce(linkId)
    }
    return link
  }

  async calculateChanges(
    linkId: string,
    linked: LinkedWorkbook | null | undefined,
    host: Workbook,
  ): Promise<LinkChanges | null> {
    return this.#links.get(linkId)?.calculateChanges(linked, host) ?? null
  }

  calculateEmptyRefChanges(): [linkId: string, changes: LinkChanges][] {
    return [...this.#links].flatMap(([linkId, link]): [string, LinkChanges][] => {
      const changes = link.calculateEmptyRefChanges()
      return changes ? [[linkId, changes]] : []
    })
  }

  updateExternal(linkId: string, changes: LinkChanges): void {
    this.getOrCreateExternalModel(linkId).updateEntries(changes)
  }

  removeExternal(linkIds: readonly string[]): void {
    for (const linkId of linkIds) {
      this.#links.delete(linkId)
      this.#events.emit('external_changed', { linkId, info: null })
    }
  }

  hasExternalValue(linkId: string, range: string): boolean {
    return this.#links.get(linkId)?.hasValue(range) ?? false
  }

  /** Adds a link that isn't known yet, and announces it. */
  getExternalValue(linkId: string, range: string): ExternalValue {
    return this.getOrCreateExternalModel(linkId).getValue(range)
  }

  listLinkIds(): string[] {
    return [...this.#links.keys()]
  }

  listLinkInfo(): LinkInfo[] {
    return Array.from(this.#links, ([linkId, link]) => withId(linkId, link))
  }

  /** Null for a link of which nothing is read. */
  getLinkInfo(linkId: string): LinkInfo | null {
    const link = this.#links.get(linkId)
    return link && link.getExternalCount() > 0 ? withId(linkId, link) : null
  }

  /** Null without links. */
  toJSON(): ExternalLinksJson | null {
    if (this.#links.size === 0) return null
    const entry = Array.from(this.#links, ([linkId, link]) => [linkId, link.toJSON()] as const)
    return { entry: entry.filter(([, link]) => link.entry.length > 0) }
  }

  #announce(linkId: string): void {
    this.#events.emit('external_changed', { linkId, info: this.getLinkInfo(linkId) })
  }
}

function withId(linkId: string, link: ExternalWorkbook): LinkInfo {
  // A copy would read the getter `ref`, which lists all readers.
  return Object.assign(link.getLinkInfo(), { linkId })
}
