import { readJsonLines } from '#common/files/json-lines.ts'
import { learnFonts } from '#common/fonts/drawn-font.ts'
import type { FileFontFace } from '#common/fonts/file-fonts.ts'
import { learnLetters } from '#common/fonts/letters-of-fonts.ts'
import type { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { fillUnchanged } from '#common/unchanged-node.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { CurrentState, KnownDocument, StoredState } from '#office/layout/viewer/doc-engine.ts'
import type { OfficeItem } from '../office-item.ts'
import type { DocEngineData } from './doc-engine-page-component.ts'
import type { DocumentFonts } from './document-fonts.ts'
import type { DocEngineEntry } from './engine-entry.ts'

/**
 * What the worker makes of a document or a presentation. Ahead of a long one may come its top: a part with what a screen
 * shows first, in the same form.
 */
export interface StoredPayload {
  readonly content?: { readonly data?: StoredState['doc'] }
  readonly comment?: { readonly data?: StoredState['comments'] }
  /** the pictures of a top: their data URLs, by name */
  readonly pictures?: Readonly<Record<string, string>>
  /** for rarer fonts that the texts name: rows of the table that `learnFonts` adds to */
  readonly fontRows?: readonly string[]
  /** the same for `learnLetters` */
  readonly letterRows?: readonly string[]
  /** that the file brings along */
  readonly fonts?: readonly FileFontFace[]
}

interface ReadDocument extends KnownDocument {
  readonly comments: StoredState['comments']
}

/** `StoredPayload`, read. */
export interface DocEnginePayload {
  readonly content?: { readonly data?: DocEngineData['content'] }
  readonly comment?: { readonly data?: DocEngineData['comment'] }
  readonly pictures?: StoredPayload['pictures']
  /** the rules for the scripts in it */
  readonly scripts: ScriptLoader
  /** Of a top: reads what takes its place, which may be another one with more pages. */
  readonly readMore?: () => Promise<DocEnginePayload | null>
}

interface OfficePreview {
  readonly success: boolean
  readonly data: StoredPayload
}

interface Settings {
  readonly item: OfficeItem
  readonly engine: DocEngineEntry
  readonly scripts: ScriptLoader
  readonly fonts: DocumentFonts
  /** False once the file is closed: then nothing more is read. */
  readonly isWanted: () => boolean
  /** Has another type's handler go on if the file belongs there, and gives whether it does. */
  readonly handOver: () => boolean
}

/**
 * Reads one opened file for its engine, in as many steps as the worker gives it: the top of a long document, with what a
 * screen shows first, then the pages that came into view, and then all. Each step gives what leads to the next
 * (`readMore`). Null stands for a file that can't be read, and for one that nobody waits for any more.
 */
export class DocumentReading {
  readonly #settings: Settings

  constructor(settings: Settings) {
    this.#settings = settings
  }

  /** `top` is null where the whole file was read before. */
  async begin(top: Blob | null): Promise<DocEnginePayload | null> {
    const stored = top && (await this.#parse(top))
    const read = stored && (await this.#readDocument(stored))
    if (!read) return this.#readWhole()
    const readMore = () => this.#readMore(read)
    return { ...this.#toPayload(read), pictures: stored.pictures, readMore }
  }

  /** The pages that came into view, or all of them as soon as they are there. */
  async #readMore(top: ReadDocument): Promise<DocEnginePayload | null> {
    const { item, engine } = this.#settings
    const parts = await item.loadParts()
    if (parts.length === 0) return this.#readWhole(top)
    let state: CurrentState = { doc: top.json, comments: top.comments }
    for (const part of parts) {
      const stored = await this.#parse(part)
      // Before `fillUnchanged` adds the earlier pages: there may be thousands, and they have been prepared already.
      const next = stored && (await prepare(engine, stored))
      if (!next) return null
      state = { ...next, doc: fillUnchanged(next.doc, state.doc) }
    }
    const read = await this.#readNodes(state, top)
    return read && { ...this.#toPayload(read), readMore: () => this.#readMore(read) }
  }

  async #readWhole(top?: KnownDocument): Promise<DocEnginePayload | null> {
    const { item, scripts, isWanted, handOver } = this.#settings
    const file = await item.handlePreview()
    if (!isWanted() || handOver() || !file) return null
    const stored = await this.#parse(file)
    // What was read but holds no document is shown as an empty one.
    if (!stored?.content?.data) return stored && { scripts }
    const read = await this.#readDocument(stored, top)
    return read && this.#toPayload(read)
  }

  async #parse(file: Blob): Promise<StoredPayload | null> {
    const { engine, scripts, fonts, isWanted } = this.#settings
    const prepared: Promise<void>[] = []
    const parsed = await readJsonLines(file, isWanted, line =>
      prepared.push(engine.prepareText(scripts, line)),
    )
    await Promise.all(prepared)
    const preview = parsed as OfficePreview | undefined
    if (preview?.success !== true) return null
    const { data } = preview
    if (data.fontRows) await learnFonts(data.fontRows)
    if (data.letterRows && isWanted()) learnLetters(data.letterRows)
    if (data.fonts) await fonts.take(data.fonts, isWanted)
    return data
  }

  async #readDocument(stored: StoredPayload, top?: KnownDocument): Promise<ReadDocument | null> {
    const state = await prepare(this.#settings.engine, stored)
    return state && this.#readNodes(state, top)
  }

  async #readNodes(
    { doc, comments }: CurrentState,
    top?: KnownDocument,
  ): Promise<ReadDocument | null> {
    const { engine, isWanted } = this.#settings
    const node = await runInSlices(engine.readDocument(doc, top), isWanted)
    return node && { json: doc, node, comments }
  }

  #toPayload({ node, comments }: ReadDocument): DocEnginePayload {
    const { scripts } = this.#settings
    return { content: { data: node }, comment: { data: comments }, scripts }
  }
}

/** Null where there is no document. */
async function prepare(
  engine: DocEngineEntry,
  { content, comment }: StoredPayload,
): Promise<CurrentState | null> {
  return content?.data
    ? engine.prepareDocument({ doc: content.data, comments: comment?.data })
    : null
}
