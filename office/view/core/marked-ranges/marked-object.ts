import type { Mappable } from '#office/model/maps/mappable.ts'
import type { EditorView } from '../view/editor-view.ts'

export interface MarkedObjectOptions {
  /** told when the object goes, from where to where it stood */
  readonly onRemove?: (from: number, to: number) => void
}

export type SortPointType = 'open' | 'close' | 'node'

/** Where a marked object starts or ends. */
export interface SortPoint {
  readonly type: SortPointType
  /** a document position, that of the object as of the last `resort` */
  at: number
  readonly range: MarkedObject
}

/** A place that a view marks without changing the document. It moves along when the document changes. */
export abstract class MarkedObject {
  /** Absent once the object was removed, as is the `to` of a range: `removed` tells. */
  from!: number
  readonly options: MarkedObjectOptions
  removed = false

  constructor(from: number, options: MarkedObjectOptions = {}) {
    this.from = from
    this.options = options
  }

  abstract getPos(type: SortPointType): number
  abstract getRangeSorterObjs(): SortPoint[]

  /** Whether it shows elements of its own in the text. */
  get hasElement(): boolean {
    return false
  }

  /** False when the change leaves nothing to mark. */
  abstract map(mapping: Mappable): boolean

  /** Has what the object covers drawn anew, where the object shows. */
  markDirty(_pm: EditorView): void {}

  remove(): void {
    this.options.onRemove?.(this.from, Math.max(this.from, this.getPos('close')))
    this.removed = true
    Reflect.deleteProperty(this, 'from')
    Reflect.deleteProperty(this, 'to')
  }
}
