import type { Size } from '#common/size.ts'
import type { CommentChanges } from '#office/model/comments/comment-store.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import { FLUSH_TYPE } from './flush-type.ts'
import { Message } from './message.ts'

/** Something of the host that can be shown over the grid. All places are px of the window. */
interface Popup<Args extends readonly unknown[]> {
  show(...args: Args): void
  hide(): void
}

type Menu<Args extends readonly unknown[]> = Pick<Popup<Args>, 'show'>

interface Place {
  readonly x: number
  readonly y: number
}

/** The widgets of the host that the grid asks for. */
export interface EditorHandler {
  /** For a column that is filtered or, with `field`, for fields of a pivot table. */
  filter: Menu<[button: Place & Size, cell: Coord, field?: object]>
  /** Beside the selected picture. */
  imageFloat: Popup<[image: object]>
  chartMenu: Popup<[chart: object | null, button: HTMLElement]>
  /** The values that the cell may have. */
  validationList: Popup<[sheet: object, row: number, col: number, items: readonly unknown[]]>
  /** What the rule of the cell asks for. */
  validationTip: Popup<
    [rule: object, row: number, col: number, canvas: HTMLElement, x: number, y: number]
  >
  /** For the date that the text says. */
  datePicker: Popup<[place: readonly [x: number, y: number], text: string]>
  /** Apps expect it to be here. The grid itself never asks for it. */
  contextMenu: Menu<unknown[]>
  /** `group` is the one that was pressed, if any. */
  groupMenu: Menu<[place: Place, axis: Axis, group: object | null | undefined]>
  /** The font at the caret of a cell that is edited. */
  onTextSelectionChange(font: object | null): void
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
  /** The mask is made of `FLUSH_TYPE`. */
  onFlushUI(_mask: number): void {}
  onSelectImage(): void {}
  onTextSelectionChanged(_selection: unknown): void {}
  onEditorRender(_state: unknown): void {}
  onFilterViewUpdated(_sheetId: string): void {}
  onActionDone(_action: unknown): void {}
  /** What was copied is forgotten. The argument tells whether the next selection would have got its look. */
  onResetCopy(_wasInteractive: boolean): void {}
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
  onExternalRequest(_linkId: string): void {}
  onRtlSettingAdded(): void {}
}

function createEditorHandler(): EditorHandler {
  const ignore = () => {}
  const popup = () => ({ show: ignore, hide: ignore })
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
