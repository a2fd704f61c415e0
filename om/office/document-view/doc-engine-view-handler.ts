import { PageViewHandler } from '#om/framework/handlers/page-view-handler.ts'
import type { PasswordDialogStore } from '#om/framework/password/password-store.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import type { OfficeItem } from '../office-item.ts'
import type { DocEngineData, DocEnginePageComponent } from './doc-engine-page-component.ts'

/** What the worker makes of a document or a presentation. */
export interface DocEnginePayload {
  readonly content?: { readonly data?: DocEngineData['content'] }
  readonly comment?: { readonly data?: DocEngineData['comment'] }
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

  /** Settles once the engine's entry is there. */
  protected abstract loadEngine(): Promise<unknown>

  override getInitDataConfig(item: OfficeItem, data: DocEnginePayload): DocEngineData {
    return {
      content: data.content?.data,
      comment: data.comment?.data,
      requestImageUrl: name => item.getImageHandler(name),
    }
  }

  override async loadPreview(id: number, item: OfficeItem): Promise<DocEnginePayload | null> {
    const [payload] = await Promise.all([this.#readPayload(id, item), this.loadEngine()])
    return payload
  }

  async #readPayload(id: number, item: OfficeItem): Promise<DocEnginePayload | null> {
    const isOpen = await this.#password.validatePassword(item)
    if (!isOpen || !this.isIdActive(id)) return null
    const file = (await item.handlePreview()) as Blob | null
    if (!file || !this.isIdActive(id)) return null
    const preview: OfficePreview = await new Response(file).json()
    return preview.success === true ? preview.data : null
  }

  protected override _switchStateIdle(id: number, item: OfficeItem): void {
    this.#password.switchStateIdle()
    super._switchStateIdle(id, item)
  }
}
