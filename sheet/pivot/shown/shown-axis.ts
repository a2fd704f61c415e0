import { type AxisFieldJson, type PivotLineJson, VALUES_FIELD_ID } from '../pivot-json.ts'
import type { ShownField } from './shown-field.ts'

export type PivotLineAxis = 'row' | 'col'

/** The fields along one side of a table, outermost first, and the rows or columns that they make. */
export class ShownAxis {
  readonly name: PivotLineAxis
  readonly fieldIds: readonly string[]
  /** None for the level of the values field. */
  readonly fields: readonly (ShownField | undefined)[]
  readonly lines: readonly PivotLineJson[]
  /** −1 without values field. */
  readonly valuesLevel: number
  /**
   * Which of the line's label cells each level is written in. Along the columns each has its own; rows have
   * one for all levels after a compact one.
   */
  readonly labelPlaces: readonly number[]

  constructor(
    name: PivotLineAxis,
    entries: readonly AxisFieldJson[],
    lines: readonly PivotLineJson[],
    findField: (id: string) => ShownField | undefined,
  ) {
    this.name = name
    this.fieldIds = entries.map(({ fieldId }) => fieldId)
    this.fields = this.fieldIds.map(findField)
    this.lines = lines
    this.valuesLevel = this.fieldIds.indexOf(VALUES_FIELD_ID)
    let place = 0
    this.labelPlaces = this.fields.map((_, level) => {
      if (level > 0 && !(name === 'row' && this.isCompact(level - 1))) place++
      return place
    })
  }

  get levelCount(): number {
    return this.fieldIds.length
  }

  get labelCount(): number {
    return (this.labelPlaces.at(-1) ?? -1) + 1
  }

  hasOnlyValues(): boolean {
    return this.levelCount === 1 && this.valuesLevel === 0
  }

  isFiltered(): boolean {
    return this.fields.some(field => field?.isFiltered)
  }

  /** The values field can't say, and counts as compact, as do all fields of which the file doesn't tell. */
  isCompact(level: number): boolean {
    return this.fields[level]?.isCompact ?? true
  }

  isSubtotal({ type }: PivotLineJson): boolean {
    return type !== 'data' && type !== 'blank' && type !== 'grand'
  }

  /** Whether the line has the same label there as the one before it. */
  repeatsLabel(at: number, level: number): boolean {
    const [line, former] = [this.lines[at], this.lines[at - 1]]
    if (!line || !former || former.items.length <= level) return false
    return line.items.slice(0, level + 1).every((item, index) => item === former.items[index])
  }

  /** Neither the items of the values field can be folded, nor those that have nothing but the values field below. */
  canFold(level: number): boolean {
    const last = this.levelCount - 1
    if (level === this.valuesLevel || level >= last) return false
    return !(this.valuesLevel === last && level + 1 === last)
  }
}
