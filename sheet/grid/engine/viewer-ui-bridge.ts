import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import { Deferred } from '#common/waiting/deferred.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { PartLoader } from './part-loader.ts'

type MaybeAsync<Value> = Value | Promise<Value>

/** What the host tells the engine of a file. */
export interface ViewerOptions {
  readonly objectId?: string
  /** Takes the place of "#dlink=" in copied links. */
  readonly baseUrl?: string
  readonly getImageURL?: (objectId: string, path: string) => MaybeAsync<string | undefined>
  /** Copying is allowed unless this is false. */
  readonly copyable?: boolean
  /** What laying out its texts takes, which may be more once the whole workbook is there. */
  readonly scripts?: NeededScripts
  /** Knows what the workbook is shown without. */
  readonly parts?: PartLoader
  /**
   * Given where the snapshot has only the top of the first visible sheet. The whole workbook takes its place when it comes. It
   * may be undefined once the instance is gone.
   */
  readonly whole?: Promise<WorkbookSnapshot | undefined> | undefined
}

/** The engine's window on a host that only shows. */
export class ViewerUIBridge extends UIBridge {
  #whole: Deferred<void> | undefined
  readonly #options: ViewerOptions
  readonly #onCurrentChanged: (sheetId: string) => void

  constructor(
    options: ViewerOptions,
    { onCurrentChanged }: { readonly onCurrentChanged: (sheetId: string) => void },
  ) {
    super()
    this.#options = options
    this.#onCurrentChanged = onCurrentChanged
  }

  override getObjectId(): string | undefined {
    return this.#options.objectId
  }

  override getBaseAppURL(): string | undefined {
    return this.#options.baseUrl
  }

  override async getImageDisplayURL(path: string): Promise<string | undefined> {
    const { getImageURL, objectId = '' } = this.#options
    return getImageURL ? getImageURL(objectId, path) : '#'
  }

  override isCopyable(): boolean {
    return this.#options.copyable !== false
  }

  override loadPart<Part>(name: string, load: () => Promise<Part>): Promise<Part | undefined> {
    return this.#options.parts?.load(name, load) ?? super.loadPart(name, load)
  }

  /** Only the top of the workbook is there. */
  startWithTop(): void {
    this.#whole = new Deferred()
  }

  /** All of it is there. */
  endLoading(): void {
    this.#whole?.resolve()
    this.#whole = undefined
  }

  override untilWhole(): Promise<void> | undefined {
    return this.#whole?.promise
  }

  override onCurrentChanged(sheetId: string): void {
    this.#onCurrentChanged(sheetId)
  }

  // Whoever asks for what follows selects drawings, pastes or changes cells, which a viewer never does.

  override getImageExternalURLSync(): never {
    throw new Error('unsupported')
  }

  getUserInfo(): never {
    throw new Error('unsupported')
  }

  override validateFontFamily(): never {
    throw new Error('unsupported')
  }
}
