import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { own } from '#common/own.ts'
import type { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { handOverOtherType } from '#om/framework/handlers/hand-over.ts'
import { PageViewHandler } from '#om/framework/handlers/page-view-handler.ts'
import type { PasswordDialogStore } from '#om/framework/password/password-store.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import { i18nText } from '#om/strings/lookup.ts'
import type { OfficeItem } from '../office-item.ts'
import type { DocEngineData, DocEnginePageComponent } from './doc-engine-page-component.ts'
import { DocumentFonts } from './document-fonts.ts'
import { type DocEnginePayload, DocumentReading } from './document-reading.ts'
import type { DocEngineEntry } from './engine-entry.ts'

/** Opens files that an engine shows. The engine loads while the file is fetched and read. */
export abstract class DocEngineViewHandler extends PageViewHandler<
  OfficeItem,
  DocEnginePayload,
  DocEnginePageComponent
> {
  readonly #password: PasswordValidator
  readonly #fonts = new DocumentFonts()

  constructor(view: ViewContext, usePasswordStore: () => PasswordDialogStore) {
    super(view)
    this.#password = new PasswordValidator(usePasswordStore)
  }

  protected abstract loadEngine(): Promise<DocEngineEntry>

  override getInitDataConfig(item: OfficeItem, data: DocEnginePayload): DocEngineData {
    const { content, comment, scripts } = data
    let { pictures, readMore } = data
    return {
      content: content?.data,
      comment: comment?.data,
      scripts,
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
    const [file, engine] = await Promise.all([this.#openFile(id, item), this.#prepareEngine(item)])
    if (!file) return null
    const reading = new DocumentReading({
      ...engine,
      item,
      fonts: this.#fonts,
      isWanted: () => this.isIdActive(id),
      handOver: () => handOverOtherType(item, this),
    })
    return reading.begin(file.top)
  }

  /** Ready for the document. Before it is read, its name and the page's own texts tell which letters it may have. */
  async #prepareEngine(
    item: OfficeItem,
  ): Promise<{ readonly engine: DocEngineEntry; readonly scripts: ScriptLoader }> {
    const [engine] = await Promise.all([this.loadEngine(), provideFittedFonts()])
    engine.prepareMeasuring()
    const scripts = engine.createScripts()
    await engine.prepareText(scripts, item.getFileName() + i18nText('toolbar', 'page'))
    return { engine, scripts }
  }

  /** Null for a file that can't be read, and for one that nobody waits for any more. */
  async #openFile(id: number, item: OfficeItem): Promise<{ readonly top: Blob | null } | null> {
    const isOpen = await this.#password.validatePassword(item)
    return isOpen && this.isIdActive(id) ? { top: await item.loadTop() } : null
  }

  protected override _switchStateIdle(id: number, item: OfficeItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
    this.#fonts.remove()
  }
}
