import type { CommentChanges } from '#office/model/comments/comment-store.ts'
import { FLUSH_TYPE } from './flush-type.ts'
import { Message } from './message.ts'

type Action = (...args: unknown[]) => void

/** Something of the host that can be shown over the grid. */
interface Popup {
  show: Action
  hide: Action
}

/** The widgets of the host that the grid asks for. */
export interface EditorHandler {
  filter: Pick<Popup, 'show'>
  imageFloat: Popup
  chartMenu: Popup
  validationList: Popup
  validationTip: Popup
  datePicker: Popup
  contextMenu: Pick<Popup, 'show'>
  groupMenu: Pick<Popup, 'show'>
  onTextSelectionChange: Action
}

/** What the engine asks of the user interface around it. A host overrides what it has. */
export class UIBridge {
  static readonly Message = Message
  static readonly FLUSH_TYPE = FLUSH_TYPE

  readonly editor: EditorHandler = createEditorHandler()

  async onAlert(_message: Message, _details?: readonly unknown[]): Promise<void> {}

  /** Where nobody can be asked, the answer is no. */
  async onConfirm(_message: Message, _details?: readonly unknown[]): Promise<boolean> {
    return false
  }

  onCommentChanged(_changes: CommentChanges): void {}
  async onAfterUndo(): Promise<void> {}
  async onAfterRedo(): Promise<void> {}
  onAfterDoneQueueChange(): void {}
  onBeforeSync(): void {}
  onAfterSync(): void {}
  onLockUI(): void {}
  onReleaseUI(): void {}
  onFlushUI(_mask: number): void {}
  onSelectImage(): void {}
  onTextSelectionChanged(_selection: unknown): void {}
  onEditorRender(_state: unknown): void {}
  onFilterViewUpdated(_sheetId: string): void {}
  onActionDone(_action: unknown): void {}
  onResetCopy(_copy: unknown): void {}
  onFinishEditing(_sheetId: string, _isDropped: boolean): void {}
  onCurrentChanged(_sheetId: string): void {}

  /** The id of the file. */
  getObjectId(): string | undefined {
    return undefined
  }

  /** Where links lead that the host's own app opens. */
  getBaseAppURL(): string | undefined {
    return undefined
  }

  isCopyable(): boolean {
    return true
  }

  /** Undefined for a part of the engine that can't be loaded. `name` says which it is. */
  async loadPart<Part>(name: string, load: () => Promise<Part>): Promise<Part | undefined> {
    try {
      return await load()
    } catch (error) {
      console.error(`A part of the engine can't be loaded: ${name}.`, error)
      return undefined
    }
  }

  /** Undefined unless there is only the top of the workbook, whose end is still to come. */
  untilWhole(): Promise<void> | undefined {
    return undefined
  }

  /** Undefined for a picture that can't be had. The version is that of the workbook, as its owner has set it. */
  async getImageDisplayURL(_path: string, _version?: unknown): Promise<string | undefined> {
    return undefined
  }

  /** Where other programs find the picture. They can't wait for an answer while something is copied. */
  getImageExternalURLSync(_path: string): string | undefined {
    return undefined
  }

  getString(_section: string, _key: string): string {
    return ''
  }

  insertImage(_image: unknown): void {}

  /** The font to use for a pasted family, whose name is in lower case; null for one that nobody has. */
  validateFontFamily(_family: string): string | null {
    return null
  }

  getPeerTooltip(_peer: unknown): string {
    return ''
  }

  onActiveChartChange(_chart: unknown, _reason: unknown): void {}
  onActiveImageChange(_image: unknown, _reason: unknown): void {}
  openChartEditor(_chart: unknown): void {}
  openImageFormatPanel(_image: unknown): void {}
  onExternalRequest(_request: unknown): void {}
  onRtlSettingAdded(): void {}
}

function createEditorHandler(): EditorHandler {
  const ignore = () => {}
  const popup = (): Popup => ({ show: ignore, hide: ignore })
  return {
    filter: { show: ignore },
    imageFloat: popup(),
    chartMenu: popup(),
    validationList: popup(),
    validationTip: popup(),
    datePicker: popup(),
    contextMenu: { show: ignore },
    groupMenu: { show: ignore },
    onTextSelectionChange: ignore,
  }
}
