import type { WorkbookParts } from '../workbook/parts.ts'
import {
  type DrawingPosition,
  isAbsolute,
  isTwoAnchor,
  normalizeDrawingPosition,
  type RawPosition,
} from './drawing-position.ts'

type Sheet = WorkbookParts['sheet']

/** Something that floats over a sheet. */
export abstract class DrawingRecord {
  readonly id: string
  #position: DrawingPosition

  constructor(id: string, position: RawPosition) {
    this.id = id
    this.#position = normalizeDrawingPosition(position)
  }

  /** A copy, made member by member to be fast: the grid asks for it at every scroll. */
  getPosition(): DrawingPosition {
    const position = this.#position
    if (isAbsolute(position)) return { ...position }
    const from = { ...position.from }
    return isTwoAnchor(position)
      ? { ...position, from, to: { ...position.to } }
      : { ...position, from }
  }

  setPosition(position: RawPosition): void {
    this.#position = normalizeDrawingPosition(position)
  }

  destroy(): void {}

  abstract getJSON(): object
}

export class ImageRecord extends DrawingRecord {
  /** Where the host finds the picture. */
  readonly path: string

  constructor(id: string, position: RawPosition, { path }: { readonly path: string }) {
    super(id, position)
    this.path = path
  }

  getJSON() {
    return { id: this.id, position: this.getPosition(), path: this.path }
  }
}

/** What ties a chart to the cells that it shows. */
export interface ChartBinding {
  getInfo(): object
  /** Lets go of the cells. */
  destroy(): void
}

export class ChartRecord<Binding extends ChartBinding = ChartBinding> extends DrawingRecord {
  readonly sheet: Sheet
  readonly infoHandler: Binding

  constructor(
    id: string,
    position: RawPosition,
    { sheet, bind }: { readonly sheet: Sheet; readonly bind: (chart: DrawingRecord) => Binding },
  ) {
    super(id, position)
    this.sheet = sheet
    this.infoHandler = bind(this)
  }

  override destroy(): void {
    this.infoHandler.destroy()
  }

  getJSON() {
    return {
      id: this.id,
      position: this.getPosition(),
      chartInfo: this.infoHandler.getInfo(),
    }
  }
}
