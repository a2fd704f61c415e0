import type { CellStyle } from '../style/cell-style.ts'
import type { RichTextValue } from '../style/rich-text-value.ts'
import type { CellProperties } from './cell-properties.ts'

/**
 * What a cell holds. A text that begins with "=" is a formula, unless the style has a quote prefix; its
 * result is never the cell's value. Dates are day numbers that a format shows as such.
 */
export type CellValue = number | string | boolean | null | RichTextValue

/** Where cells find their look. */
export interface CellStyles {
  getCellStyle(id: number): CellStyle
}

/** One stored cell. There may be millions, so it has no field that it can do without. */
export abstract class CellModel {
  value: CellValue
  /** Index of the style among those of the workbook. */
  xfId: number
  note: string | undefined = undefined
  /** What plugins keep with the cell. Most cells have none. */
  properties: CellProperties | undefined = undefined

  protected abstract readonly styles: CellStyles

  constructor(value: CellValue, xfId: number) {
    this.value = value
    this.xfId = xfId
  }

  getValue(): CellValue {
    return this.value
  }

  setValue(value: CellValue): void {
    this.value = value
  }

  getXfId(): number {
    return this.xfId
  }

  setXfId(xfId: number): void {
    this.xfId = xfId
  }

  getCellStyle(): CellStyle {
    return this.styles.getCellStyle(this.xfId)
  }

  isDefaultCellStyle(): boolean {
    return this.xfId === 0
  }

  getNote(): string | undefined {
    return this.note
  }

  setNote(note: string | null | undefined): void {
    this.note = note || undefined
  }

  /** The live record, made on first use. Hot paths read with `getProperty`. */
  getProperties(): CellProperties {
    this.properties ??= {}
    return this.properties
  }

  getProperty<Key extends keyof CellProperties>(key: Key): CellProperties[Key] {
    return this.properties?.[key]
  }

  setProperty<Key extends keyof CellProperties>(key: Key, value: CellProperties[Key]): void {
    if (value !== undefined || this.properties) this.getProperties()[key] = value
  }

  getFormulaItem(): CellProperties['formulaItem'] {
    return this.properties?.formulaItem
  }

  /** The address that a formula of the cell gives it, else empty. */
  getLink(): string {
    return this.getFormulaItem()?.href ?? ''
  }
}

export type CellClass = new (value: CellValue, xfId: number) => CellModel

/** The cells of one workbook: the class knows the styles, so that no cell has to. */
export function createCellClass(cellStyles: CellStyles): CellClass {
  return class extends CellModel {
    protected override get styles(): CellStyles {
      return cellStyles
    }
  }
}
