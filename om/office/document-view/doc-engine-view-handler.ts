import { provideFittedFonts } from '#common/fitted-fonts.ts'
import { PageViewHandler } from '#om/framework/handlers/page-view-handler.ts'
import type { PasswordDialogStore } from '#om/framework/password/password-store.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import { isHandedOver } from '../hand-over.ts'
import type { OfficeItem } from '../office-item.ts'
import type { DocEngineData, DocEnginePageComponent } from './doc-engine-page-component.ts'
import { parseJson } from './parse-json.ts'
import { readText } from './read-text.ts'
import { runInSlices } from './run-in-slices.ts'

/** What the worker makes of a document or a presentation. */
export interface DocEnginePayload {
  readonly content?: { readonly data?: DocEngineData['content'] }
  readonly comment?: { readonly data?: DocEngineData['comment'] }
}

/** What the entry of an engine offers besides the engine itself. */
export interface DocEngineEntry {
  /** Reads the document in steps, so that making the engine takes no time. */
  readDocument(
    json: NonNullable<DocEngineData['content']>,
  ): Generator<void, NonNullable<DocEngineData['content']>>
}

interface OfficePreview {
  readonly success: boolean
  readonly data: DocEnginePayload
}

/** Opens files that an engine shows. The engine loads while the file is fetched and read. */
export abstract class DocEngineViewHandler extends PageViewHandler<
  OfficeItem,
  DocEnginePayload,
  DocEnginePageComponent
> {
  readonly #password: PasswordValidator

  constructor(view: ViewContext, usePasswordStore: () => PasswordDialogStore) {
    super(view)
    this.#password = new PasswordValidator(usePasswordStore)
  }

  protected abstract loadEngine(): Promise<DocEngineEntry>

  override getInitDataConfig(item: OfficeItem, data: DocEnginePayload): DocEngineData {
    return {
      content: data.content?.data,
      comment: data.comment?.data,
      requestImageUrl: name => item.getImageHandler(name),
    }
  }

  override async loadPreview(id: number, item: OfficeItem): Promise<DocEnginePayload | null> {
    const [payload, engine] = await Promise.all([
      this.#readPayload(id, item),
      this.loadEngine(),
      provideFittedFonts(),
    ])
    const json = payload?.content?.data
    if (!json) return payload
    const data = await runInSlices(engine.readDocument(json), () => this.isIdActive(id))
    return data && { ...payload, content: { data } }
  }

  async #readPayload(id: number, item: OfficeItem): Promise<DocEnginePayload | null> {
    const isOpen = await this.#password.validatePassword(item)
    if (!isOpen || !this.isIdActive(id)) return null
    const file = (await item.handlePreview()) as Blob | null
    if (!file || !this.isIdActive(id) || isHandedOver(item, this)) return null
    const steps = parseJson(await readText(file))
    const preview = (await runInSlices(steps, () => this.isIdActive(id))) as OfficePreview | null
    return preview?.success === true ? preview.data : null
  }

  protected override _switchStateIdle(id: number, item: OfficeItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
  }
}
