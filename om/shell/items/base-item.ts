import type { ExternalOpener } from '../types/item-config.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import { ContentItem } from './content-item.ts'
import { deliverAnswer, type HandledAnswer } from './host-answer.ts'
import { type ItemInfo, requestInfo } from './item-info.ts'
import { openTab } from './open-tab.ts'
import { orNull } from './or-null.ts'
import { reserveAction } from './reservations.ts'
import { saveFile } from './save-file.ts'

/**
 * A file that the viewer shows, with what people can do with it, as far as the host allows. An action that wasn't carried out
 * gives false: nothing here rejects.
 *
 * Types derive their items from this class and override the methods that begin with "_". Functions that no type
 * overrides are written as fields.
 */
export class BaseItem extends ContentItem {
  #info: ItemInfo | null = null

  // Actions. One operation per action runs at a time, and a second call shares it.

  // The viewer prints, downloads and opens tabs by itself, unless the host forbids it by false. All else only the host
  // can do.
  readonly isPrintable = () => this.isPreviewable() && this.getPrintRequester() !== false
  readonly isDownloadable = () => this.getDownloadRequester() !== false
  readonly isTabOpenable = () => this.getOpenTabRequester() !== false
  readonly isShareable = () => Boolean(this.getShareRequester())
  readonly isEditable = () => Boolean(this.getEditRequester())
  readonly isCustomActionable = (name: string) => Boolean(this.getCustomActionRequester(name))
  readonly isExternalOpenable = () => this.getExternalOpener().length > 0

  readonly download = () => this.#act(ViewerAction.DOWNLOAD, () => this._download())
  readonly openTab = () => this.#act(ViewerAction.OPEN_TAB, () => this._openTab())
  readonly share = () => this.#act(ViewerAction.SHARE, () => this._share())
  readonly edit = () => this.#act(ViewerAction.EDIT, () => this._edit())
  readonly execCustomAction = (name: string) => this.#act(name, () => this._execCustomAction(name))
  readonly openExternal = (opener: ExternalOpener) =>
    this.#act(ViewerAction.OPEN_EXTERNAL, () => this._openExternal(opener))

  reserveAction<Result>(name: string, start: () => Promise<Result>): Promise<Result> {
    return reserveAction(this, name, start)
  }

  #act(name: string, start: () => Promise<boolean>): Promise<boolean> {
    return this.reserveAction(
      name,
      async () => (await orNull(`The action "${name}"`, start)) ?? false,
    )
  }

  /** What there is to print: the handled preview, unless the host gives something of its own. */
  async handlePrint(): Promise<unknown> {
    if (!this.isPrintable()) return null
    if (!this.hasCustomPrint()) return this.handlePreview()
    return orNull('Preparing the file for the printer', async () =>
      this._handlePrintRequester(await this.requestPrint()),
    )
  }

  protected async _handlePrintRequester(_answer: HandledAnswer | null): Promise<unknown> {
    return null
  }

  protected async _download(): Promise<boolean> {
    if (!this.isDownloadable()) return false
    const content = this.hasCustomDownload() ? null : await this.retrieveCachedContent()
    return content ? this.downloadAs(content) : this.downloadRequester()
  }

  async downloadRequester(): Promise<boolean> {
    return deliverAnswer(await this.requestDownload(), content => this.downloadAs(content))
  }

  /** Saves a Blob, or what a URL leads to, under the file's name. */
  async downloadAs(content: Blob | string): Promise<boolean> {
    return saveFile(content, this.getFileName())
  }

  protected async _openTab(): Promise<boolean> {
    if (!this.isTabOpenable()) return false
    const content = this.hasCustomOpenTab() ? null : await this.retrieveCachedContent()
    return content ? (await this.openTabWith(content)) !== null : this.openTabRequester()
  }

  async openTabRequester(): Promise<boolean> {
    return deliverAnswer(
      await this.requestOpenTab(),
      async content => (await this.openTabWith(content)) !== null,
    )
  }

  async openTabWith(content: Blob | string): Promise<Window | null> {
    return openTab(content)
  }

  protected async _share(): Promise<boolean> {
    return this.isShareable() && Boolean(await this.requestShare())
  }

  protected async _edit(): Promise<boolean> {
    return this.isEditable() && Boolean(await this.requestEdit())
  }

  protected async _execCustomAction(name: string): Promise<boolean> {
    return this.isCustomActionable(name) && Boolean(await this.requestCustomAction(name))
  }

  protected async _openExternal(opener: ExternalOpener): Promise<boolean> {
    return Boolean(await this.requestExternal(opener))
  }

  // Info

  /** From the second call on the fuller records, once they are there. */
  handleInfo(): ItemInfo {
    if (this.#info) return this.#info
    const info = this._handleInfo()
    this.#info = info
    info.detail.then(tabs => {
      if (tabs) this.#info = { basic: Promise.resolve(tabs), detail: Promise.resolve(null) }
    })
    return info
  }

  protected _handleInfo(): ItemInfo {
    return requestInfo(this)
  }
}
