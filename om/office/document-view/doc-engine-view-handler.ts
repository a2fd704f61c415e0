import { readJsonLines } from '#common/files/json-lines.ts'
import { learnFonts } from '#common/fonts/drawn-font.ts'
import type { FileFontFace } from '#common/fonts/file-fonts.ts'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { learnLetters } from '#common/fonts/letters-of-fonts.ts'
import { own } from '#common/own.ts'
import type { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { fillUnchanged } from '#common/unchanged-node.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { CurrentState, KnownDocument, StoredState } from '#office/layout/viewer/doc-engine.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { handOverOtherType } from '#om/framework/handlers/hand-over.ts'
import { PageViewHandler } from '#om/framework/handlers/page-view-handler.ts'
import type { PasswordDialogStore } from '#om/framework/password/password-store.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import { i18nText } from '#om/strings/lookup.ts'
import type { OfficeItem } from '../office-item.ts'
import type { DocEngineData, DocEnginePageComponent } from './doc-engine-page-component.ts'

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
  /** Of a top: reads what takes its place, which may be another one with more pages. */
  readonly readMore?: () => Promise<DocEnginePayload | null>
}

/** What the entry of an engine offers besides the engine itself. */
export interface DocEngineEntry {
  /** Gets measuring started, which saves the first text some time. To be called after the page's fonts have come. */
  prepareMeasuring(): void
  /** Makes what loads the rules for the scripts in one document, such as Arabic or Thai. */
  createScripts(): ScriptLoader
  /** Loads what only text beyond Latin letters needs, if the document's JSON has any. */
  prepareText(scripts: ScriptLoader, json: string): Promise<void>
  /** Brings the document to the current version, and loads what only such documents need. */
  prepareDocument(state: StoredState): Promise<CurrentState>
  /**
   * Reads the document in steps, so that making the engine takes no time. Parts of a top that was read
   * before are used again.
   */
  readDocument(json: NodeJson, top?: KnownDocument): Generator<void, RootNode>
}

interface OfficePreview {
  readonly success: boolean
  readonly data: StoredPayload
}

/** Opens files that an engine shows. The engine loads while the file is fetched and read. */
export abstract class DocEngineViewHandler extends PageViewHandler<
  OfficeItem,
  DocEnginePayload,
  DocEnginePageComponent
> {
  readonly #password: PasswordValidator
  /** Of the document that was opened last. Set with its engine, which all reading waits for. */
  #scripts: ScriptLoader | undefined
  /** Takes the fonts of that document back. */
  #removeFonts: (() => void) | undefined

  constructor(view: ViewContext, usePasswordStore: () => PasswordDialogStore) {
    super(view)
    this.#password = new PasswordValidator(usePasswordStore)
  }

  protected abstract loadEngine(): Promise<DocEngineEntry>

  override getInitDataConfig(item: OfficeItem, data: DocEnginePayload): DocEngineData {
    const { content, comment } = data
    let { pictures, readMore } = data
    return {
      content: content?.data,
      comment: comment?.data,
      scripts: this.#scripts,
      requestImageUrl: async (name, { absolute }) => {
        const url = pictures && own(pictures, name)
        // Those that a top came without may be there only with the rest.
        if (readMore && !url && item.storagePath === undefined) await item.handlePreview()
        return url ?? (absolute ? item.getPictureData(name) : item.getImageHandler(name))
      },
      readNext: inView => item.readNext(inView),
      readMore:
        readMore &&
        (async () => {
          const more = await readMore?.()
          // The engine keeps `requestImageUrl`, which would hold all of the top.
          pictures = undefined
          readMore = undefined
          return more ? this.getInitDataConfig(item, more) : null
        }),
    }
  }

  override async loadPreview(id: number, item: OfficeItem): Promise<DocEnginePayload | null> {
    const [file, engine] = await Promise.all([
      this.#openFile(id, item),
      this.#loadEngineFor(id, item),
    ])
    if (!file) return null
    const top = file.top && (await this.#parse(id, engine, file.top))
    const read = top && (await this.#readDocument(id, engine, top))
    if (!read) return this.#readWhole(id, item, engine)
    const readMore = () => this.#readMore(id, item, engine, read)
    return { ...toPayload(read), pictures: top.pictures, readMore }
  }

  /** Ready for the document. Before it is read, its name and the page's own texts tell which letters it may have. */
  async #loadEngineFor(id: number, item: OfficeItem): Promise<DocEngineEntry> {
    const [engine] = await Promise.all([this.loadEngine(), provideFittedFonts()])
    engine.prepareMeasuring()
    const scripts = engine.createScripts()
    // The engine may come only after the next file was opened, which has its own.
    if (this.isIdActive(id)) this.#scripts = scripts
    await engine.prepareText(scripts, item.getFileName() + i18nText('toolbar', 'page'))
    return engine
  }

  /** Null for a file that can't be read, and for one that nobody waits for any more. */
  async #openFile(id: number, item: OfficeItem): Promise<{ readonly top: Blob | null } | null> {
    const isOpen = await this.#password.validatePassword(item)
    return isOpen && this.isIdActive(id) ? { top: await item.loadTop() } : null
  }

  /** The pages that came into view, or all of them as soon as they are there. */
  async #readMore(
    id: number,
    item: OfficeItem,
    engine: DocEngineEntry,
    top: ReadDocument,
  ): Promise<DocEnginePayload | null> {
    const parts = await item.loadParts()
    if (parts.length === 0) return this.#readWhole(id, item, engine, top)
    let state: CurrentState = { doc: top.json, comments: top.comments }
    for (const part of parts) {
      const stored = await this.#parse(id, engine, part)
      // Before `fillUnchanged` adds the earlier pages: there may be thousands, and they have been prepared already.
      const next = stored && (await prepare(engine, stored))
      if (!next) return null
      state = { ...next, doc: fillUnchanged(next.doc, state.doc) }
    }
    const read = await this.#readNodes(id, engine, state, top)
    return read && { ...toPayload(read), readMore: () => this.#readMore(id, item, engine, read) }
  }

  async #readWhole(
    id: number,
    item: OfficeItem,
    engine: DocEngineEntry,
    top?: KnownDocument,
  ): Promise<DocEnginePayload | null> {
    const file = (await item.handlePreview()) as Blob | null
    if (!this.isIdActive(id) || handOverOtherType(item, this) || !file) return null
    const stored = await this.#parse(id, engine, file)
    // What was read but holds no document is shown as an empty one.
    if (!stored?.content?.data) return stored && {}
    const read = await this.#readDocument(id, engine, stored, top)
    return read && toPayload(read)
  }

  async #parse(id: number, engine: DocEngineEntry, file: Blob): Promise<StoredPayload | null> {
    const prepared: Promise<void>[] = []
    const scripts = this.#scripts!
    const parsed = await readJsonLines(
      file,
      () => this.isIdActive(id),
      line => prepared.push(engine.prepareText(scripts, line)),
    )
    await Promise.all(prepared)
    const preview = parsed as OfficePreview | undefined
    if (preview?.success !== true) return null
    if (preview.data.fontRows) await learnFonts(preview.data.fontRows)
    if (preview.data.letterRows) learnLetters(preview.data.letterRows)
    if (preview.data.fonts) await this.#takeFonts(id, preview.data.fonts)
    return preview.data
  }

  /** To be done before text is measured. A top may have brought them already. */
  async #takeFonts(id: number, fonts: readonly FileFontFace[]): Promise<void> {
    if (this.#removeFonts) return
    const { loadFileFonts } = await import('#common/fonts/load-file-fonts.ts')
    const { remove } = await loadFileFonts(fonts)
    if (this.isIdActive(id)) this.#removeFonts = remove
    else remove()
  }

  async #readDocument(
    id: number,
    engine: DocEngineEntry,
    stored: StoredPayload,
    top?: KnownDocument,
  ): Promise<ReadDocument | null> {
    const state = await prepare(engine, stored)
    return state && this.#readNodes(id, engine, state, top)
  }

  async #readNodes(
    id: number,
    engine: DocEngineEntry,
    { doc, comments }: CurrentState,
    top?: KnownDocument,
  ): Promise<ReadDocument | null> {
    const node = await runInSlices(engine.readDocument(doc, top), () => this.isIdActive(id))
    return node && { json: doc, node, comments }
  }

  protected override _switchStateIdle(id: number, item: OfficeItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
    this.#removeFonts?.()
    this.#removeFonts = undefined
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

function toPayload({ node, comments }: ReadDocument): DocEnginePayload {
  return { content: { data: node }, comment: { data: comments } }
}
