import mitt from 'mitt'
import { type CellModel, type CellValue, createCellClass } from '../cells/cell-model.ts'
import { CellStyle, type CellStyleJson, type PartTables } from './cell-style.ts'
import {
  AlignmentRecord,
  type AlignmentValues,
  BorderRecord,
  type BorderValues,
  FillRecord,
  type FillValues,
  FontRecord,
  type FontValues,
  NumberFormatRecord,
  type NumberFormatValues,
} from './part-records.ts'
import { type RichTextJson, RichTextValue } from './rich-text-value.ts'
import { alignmentKeys, fontKeys, renameKeys } from './short-keys.ts'
import type { PartValues, StyleJson } from './style-json.ts'
import { StyleTable, type TableEntry } from './style-table.ts'

interface PartRecords {
  fonts: FontRecord
  fills: FillRecord
  alignments: AlignmentRecord
  borders: BorderRecord
  numberFormats: NumberFormatRecord
}

export type PartName = keyof PartRecords

/** Some styles with all that they need, under the indexes that they had. */
export type StyleParts = { readonly styles: readonly (readonly [number, CellStyleJson])[] } & {
  readonly [Name in PartName]: readonly (readonly [number, PartValues[Name]])[]
}

/** Entries of each table in long names. */
export type StyleState = { styles: CellStyleJson[] } & { [Name in PartName]: PartValues[Name][] }

type StyleEvents = {
  style_added: undefined
  /** A new font, fill or border: any may bring a colour. */
  color_added: undefined
}

/** Any of the tables of parts, where it doesn't matter which. */
type AnyPartTable = StyleTable<AnyPart, object>

interface AnyPart extends TableEntry {
  clone(): AnyPart
  toJSON(): object
}

/** Where each part of a style went, in the order of `StyleManager.attrs`. Without a map, ids stay. */
type PartMoves = readonly (ReadonlyMap<number, number> | null)[]

/** All cell formatting of a workbook. Index 0 of each table is the default. */
export class StyleManager implements PartTables {
  /** The tables of parts, in the order in which a `CellStyleJson` has the ids of their entries */
  static readonly attrs = ['fonts', 'fills', 'alignments', 'borders', 'numberFormats'] as const

  readonly events = mitt<StyleEvents>()

  readonly #tables = {
    fonts: new StyleTable(this.createFont, () => this.events.emit('color_added')),
    fills: new StyleTable(this.createFill, () => this.events.emit('color_added')),
    alignments: new StyleTable(this.createAlignment),
    borders: new StyleTable(this.createBorder, () => this.events.emit('color_added')),
    numberFormats: new StyleTable(this.createNumberFormat),
  }
  readonly #styles = new StyleTable(
    (json: CellStyleJson) => this.createStyle(json),
    () => this.events.emit('style_added'),
  )
  readonly #Cell = createCellClass(this)

  constructor() {
    for (const name of StyleManager.attrs) this.#part(name).append(this.#part(name).create({}))
    this.#styles.append(new CellStyle(this))
  }

  /** Fills a new manager. Equal entries stay apart, for the ids of a file count them. */
  init(json: StyleJson): void {
    for (const name of StyleManager.attrs) {
      const table = this.#part(name)
      for (const values of json[name] ?? []) table.append(table.create(values))
    }
    for (const style of json.styles ?? []) this.#styles.append(this.createStyle(style))
  }

  getStyle(name: 'styles'): readonly CellStyle[]
  getStyle<Name extends PartName>(name: Name): readonly PartRecords[Name][]
  getStyle(name: PartName | 'styles'): readonly (AnyPart | CellStyle)[] {
    return name === 'styles' ? this.#styles.entries : this.#tables[name].entries
  }

  getCellStyle(id: number): CellStyle {
    return this.#styles.get(id)
  }

  getDefaultStyle(): CellStyle {
    return this.getCellStyle(0)
  }

  getFont(id: number): FontRecord {
    return this.#tables.fonts.get(id)
  }

  getFill(id: number): FillRecord {
    return this.#tables.fills.get(id)
  }

  getAlignment(id: number): AlignmentRecord {
    return this.#tables.alignments.get(id)
  }

  getBorder(id: number): BorderRecord {
    return this.#tables.borders.get(id)
  }

  getNumberFormat(id: number): NumberFormatRecord {
    return this.#tables.numberFormats.get(id)
  }

  createFont(values?: Partial<FontValues>): FontRecord {
    return new FontRecord().assign(values)
  }

  createFill(values?: Partial<FillValues>): FillRecord {
    return new FillRecord().assign(values)
  }

  createAlignment(values?: Partial<AlignmentValues>): AlignmentRecord {
    return new AlignmentRecord().assign(values)
  }

  createBorder(values?: Partial<BorderValues>): BorderRecord {
    return new BorderRecord().assign(values)
  }

  createNumberFormat(values?: Partial<NumberFormatValues>): NumberFormatRecord {
    return new NumberFormatRecord().assign(values)
  }

  createRichText(json: RichTextJson): RichTextValue {
    return RichTextValue.fromJSON(json)
  }

  createStyle(json: CellStyleJson): CellStyle {
    return CellStyle.fromJSON(this, json)
  }

  /** A cell that finds its look here. */
  createRefCell(value: CellValue, xfId: number): CellModel {
    return new this.#Cell(value, xfId)
  }

  // Each of these gives the index of an equal entry, and adds the given one where there is none.

  addFont(font: FontRecord): number {
    return this.#tables.fonts.add(font)
  }

  addFill(fill: FillRecord): number {
    return this.#tables.fills.add(fill)
  }

  addAlignment(alignment: AlignmentRecord): number {
    return this.#tables.alignments.add(alignment)
  }

  addBorder(border: BorderRecord): number {
    return this.#tables.borders.add(border)
  }

  addNumberFormat(format: NumberFormatRecord): number {
    return this.#tables.numberFormats.add(format)
  }

  addCellStyle(style: CellStyle): number {
    return this.#styles.add(style)
  }

  /** What another workbook needs to show these styles. */
  getParts(ids: Iterable<number>): StyleParts {
    const styles = Array.from(ids, id => [id, this.getCellStyle(id).toJSON()] as const)
    const parts = StyleManager.attrs.map((name, position) => {
      // A style begins with a number that is no id.
      const used = new Set(styles.map(([, style]) => style[position + 1]!))
      // Every manager has the default.
      used.delete(0)
      const sorted = [...used].sort((a, b) => a - b)
      return [name, sorted.map(id => [id, this.#part(name).get(id).toJSON()])]
    })
    return { styles, ...Object.fromEntries(parts) }
  }

  /** Takes over styles of another workbook. Tells what their ids are here. */
  addParts(parts: StyleParts): Map<number, number> {
    const moves = StyleManager.attrs.map(name => {
      const table = this.#part(name)
      return new Map(parts[name].map(([id, values]) => [id, table.add(table.create(values))]))
    })
    return new Map(
      parts.styles.map(([id, json]) => [id, this.addCellStyle(this.#createMoved(json, moves))]),
    )
  }

  /**
   * Takes over all styles of another manager. Gives the ids that they have here, or nothing where all
   * ids stay, because the other one only continues this one. Then new fonts, fills and borders come without
   * "color_added": "style_added" tells of the styles that use them.
   */
  transform(other: StyleManager): number[] | undefined {
    const styles = other.#styles.entries
    const continuesStyles = this.#styles.isExtendedBy(other.#styles)
    const moves = StyleManager.attrs.map(name => takeOver(this.#part(name), other.#part(name)))
    if (!continuesStyles || moves.some(Boolean)) {
      return styles.map(style => this.addCellStyle(this.#createMoved(style.toJSON(), moves)))
    }
    for (const style of styles.slice(this.#styles.entries.length)) {
      this.#styles.append(style.clone(this))
      this.events.emit('style_added')
    }
    return undefined
  }

  /** Adds the colours in use, in lower case without "#". */
  collectColor(colors: Set<string>): Set<string> {
    const { fonts, fills, borders } = this.#tables
    const found = [
      ...fonts.entries.map(font => font.color),
      ...fills.entries.map(fill => fill.bg),
      ...borders.entries.flatMap(({ b, d }) => [...(b ?? []), ...(d ?? [])]),
    ]
    for (const color of found) if (color) colors.add(color.replace('#', '').toLowerCase())
    return colors
  }

  /** The entries added since the tables had these sizes; none of a table that isn't named. */
  getStateJSON(sizes: Partial<Record<PartName | 'styles', number>>): StyleState {
    const since = (name: PartName | 'styles', entries: readonly { toJSON(): unknown }[]) =>
      entries.slice(sizes[name] ?? entries.length).map(entry => entry.toJSON())
    const parts = StyleManager.attrs.map(name => [name, since(name, this.#part(name).entries)])
    return { styles: since('styles', this.#styles.entries), ...Object.fromEntries(parts) }
  }

  /** As snapshots have it: with short keys. */
  toJSON(): Record<PartName | 'styles', unknown[]> {
    const { styles, fonts, fills, borders, alignments, numberFormats } = this.getStateJSON({
      styles: 1,
      fonts: 1,
      fills: 1,
      borders: 1,
      alignments: 1,
      numberFormats: 1,
    })
    return {
      styles,
      fonts: fonts.map(font => renameKeys(fontKeys, font)),
      fills,
      borders,
      alignments: alignments.map(alignment => renameKeys(alignmentKeys, alignment)),
      numberFormats,
    }
  }

  #part(name: PartName): AnyPartTable {
    return this.#tables[name]
  }

  #createMoved(json: CellStyleJson, moves: PartMoves): CellStyle {
    const moved = json.map((id, position) => {
      const move = moves[position - 1]
      // Ids that didn't come along stand for the default.
      return move ? (move.get(id) ?? 0) : id
    })
    return this.createStyle(moved as unknown as CellStyleJson)
  }
}

/** Gives nothing where the other table only continues this one, so that ids stay. */
function takeOver(own: AnyPartTable, other: AnyPartTable): Map<number, number> | null {
  if (!own.isExtendedBy(other)) {
    return new Map(other.entries.map((entry, id) => [id, own.add(entry.clone())]))
  }
  for (const entry of other.entries.slice(own.entries.length)) own.append(entry.clone())
  return null
}
