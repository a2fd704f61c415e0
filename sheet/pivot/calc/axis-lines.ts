import type { PivotLineJson } from '../pivot-json.ts'
import type { PivotLineAxis } from '../shown/shown-axis.ts'
import { indexItems, type PivotFieldItem } from '../table/field-items.ts'
import type { DataField } from '../table/field-layout.ts'
import type { PivotField } from '../table/pivot-field.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { type AxisNode, createNode, noId } from './axis-tree.ts'

/**
 * Gives the values by which the items of a field are sorted: those of a data field, over all that a
 * node has.
 */
export type CreateNodeMeasure = (data: DataField) => (node: AxisNode) => number | string

/** A field of the axis with what the lines ask of it often. */
interface Level {
  readonly field: PivotField
  /** by shared index */
  readonly items: readonly (PivotFieldItem | undefined)[]
  /** The place of each item in the order of the field, by shared index */
  readonly positions: readonly number[]
}

/** What a line belongs to: an item of each field down to some level. */
interface Place {
  readonly key: readonly number[]
  readonly node: AxisNode
  /** The data field that the place belongs to, where the key has one. */
  readonly data: number | null
}

/** Says which lines the items along an axis make: their own, subtotals, grand totals and blank ones. */
export class AxisLines {
  readonly #table: PivotTable
  readonly #axis: PivotLineAxis
  readonly #levels: readonly Level[]
  /** −1 without values field */
  readonly #valuesLevel: number
  readonly #createMeasure: CreateNodeMeasure

  constructor(table: PivotTable, axis: PivotLineAxis, createMeasure: CreateNodeMeasure) {
    this.#table = table
    this.#axis = axis
    this.#createMeasure = createMeasure
    const fields = table.getAxisPivotFields(axis, true)
    this.#levels = fields.map(createLevel)
    this.#valuesLevel = fields.indexOf(table.valuesField)
  }

  list(root: AxisNode): PivotLineJson[] {
    const lines: PivotLineJson[] = []
    this.#add({ key: [], node: root, data: null }, false, lines)
    return lines
  }

  /**
   * How a line sums up what is below it: by the function that it names, or as the data fields say. Null for a
   * line without values.
   */
  findTotal({ type, items }: PivotLineJson): string | null {
    if (type === 'blank') return null
    if (type !== 'data' || items.length === this.#levels.length || items.includes(null)) return type
    if (!this.#showsSubtotalBefore(items as readonly number[])) return null
    const { subtotals } = this.#levels[items.length]!.field
    return typeof subtotals === 'string' ? type : (subtotals[0] ?? type)
  }

  /**
   * Adds the lines of a place and of all below it. `showsEmpty` says that an outer item without records is shown,
   * and so everything below it.
   */
  #add(place: Place, showsEmpty: boolean, lines: PivotLineJson[]): void {
    const { key, node } = place
    const field = this.#fieldOf(key)
    const item = this.#itemOf(key)
    const isEmpty = node.recordCount === 0
    if (item?.hidden) return
    if (field && isEmpty && !showsEmpty && !field.showAll) return

    const child = this.#levels[key.length]
    const isFolded = item?.folded ?? false
    const isAboveValues = this.#isAboveValues(key)
    if (this.#hasOwnLine(key, isFolded && !isAboveValues)) {
      lines.push(createLine('data', key, place.data))
    }
    if (child && !isFolded) {
      const showsAll = showsEmpty || (isEmpty && (field?.showAll ?? false))
      const children = this.#listChildren(place, child, showsAll)
      for (const next of children) this.#add(next, showsAll, lines)
    } else if (isFolded && isAboveValues) {
      for (const data of this.#table.dataFields.keys()) {
        const items: (number | null)[] = [...key]
        while (items.length < this.#valuesLevel) items.push(null)
        lines.push(createLine('data', [...items, data], data))
      }
    }
    if (child) this.#addTotals(place, isFolded, lines)
    const isRow = this.#axis === 'row'
    if (isRow && field?.blankRow && lines.at(-1)?.type !== 'blank') {
      lines.push(createLine('blank', key, null))
    }
  }

  /** Outlines have a line for each item; other layouts for the innermost ones only. */
  #hasOwnLine(key: readonly number[], isFolded: boolean): boolean {
    if (this.#levels.length === 0) return this.#table.dataFields.length > 0
    return key.length === this.#levels.length || this.#isOutline(key) || isFolded
  }

  /**
   * A field says how all that is below its outer item is summed up. So the subtotals of a place are set at the field
   * below it, and the grand totals at the first field, which has nothing around it.
   */
  #addTotals({ key, node, data }: Place, isFolded: boolean, lines: PivotLineJson[]): void {
    const { subtotals } = this.#levels[key.length]!.field
    const dataFields = [...this.#table.dataFields.keys()]
    if (key.length === 0) {
      if (subtotals === 'none') return
      if (this.#valuesLevel < 0) lines.push(createLine('grand', [], null))
      else if (this.#levels.length > 1 || node.recordCount === 0) {
        for (const each of dataFields) lines.push(createLine('grand', [], each))
      }
      return
    }
    if (!isFolded && this.#showsSubtotalAfter(key)) {
      for (const type of [subtotals].flat()) {
        if (!this.#isAboveValues(key)) lines.push(createLine(type, key, data))
        else for (const each of dataFields) lines.push(createLine(type, key, each))
      }
    }
  }

  #showsSubtotalBefore(key: readonly number[]): boolean {
    const child = this.#levels[key.length]?.field
    if (!child || this.#isAboveValues(key)) return false
    if (this.#itemOf(key)?.folded) return true
    const hasOne = child.subtotals !== 'none' && !child.isMultipleSubtotals()
    return hasOne && this.#isOutline(key) && child.subtotalTop
  }

  #showsSubtotalAfter(key: readonly number[]): boolean {
    const child = this.#levels[key.length]!.field
    if (child.subtotals === 'none') return false
    // The data fields are all that is below.
    if (key.length === this.#valuesLevel && key.length === this.#levels.length - 1) return false
    const isAtTop = this.#isOutline(key) && child.subtotalTop
    return child.isMultipleSubtotals() || this.#isAboveValues(key) || !isAtTop
  }

  #listChildren({ key, node, data }: Place, level: Level, withAll: boolean): readonly Place[] {
    const { field } = level
    if (key.length === this.#valuesLevel) {
      return [...this.#table.dataFields.keys()].map(at => ({ key: [...key, at], node, data: at }))
    }
    const nodes = [...(node.children?.values() ?? [])]
    if (withAll || field.showAll) {
      for (const { sharedIndex } of field.items) {
        if (!node.children?.has(sharedIndex)) nodes.push(createNode(noId, node, sharedIndex))
      }
    }
    const sorted = this.#sort(nodes, level)
    return sorted.map(next => ({ key: [...key, next.item], node: next, data }))
  }

  #sort(nodes: AxisNode[], { field, positions }: Level): AxisNode[] {
    const { type, fieldId } = field.sorting
    const isByData = type !== 'manual' && fieldId !== null && fieldId !== field.id
    const data = isByData && this.#table.getDataField(fieldId)
    if (!data) {
      return nodes.sort((a, b) => (positions[a.item] ?? -1) - (positions[b.item] ?? -1))
    }
    const direction = type === 'desc' ? -1 : 1
    const measure = this.#createMeasure(data)
    const values = new Map(nodes.map(node => [node, measure(node)]))
    return nodes.sort((a, b) => compareMeasures(values.get(a)!, values.get(b)!, direction))
  }

  #fieldOf(key: readonly number[]): PivotField | undefined {
    return this.#levels[key.length - 1]?.field
  }

  #itemOf(key: readonly number[]): PivotFieldItem | undefined {
    return this.#levels[key.length - 1]?.items[key.at(-1)!]
  }

  #isOutline(key: readonly number[]): boolean {
    return this.#axis === 'row' && (this.#fieldOf(key)?.outline ?? false)
  }

  #isAboveValues(key: readonly number[]): boolean {
    return key.length <= this.#valuesLevel
  }
}

function createLevel(field: PivotField): Level {
  const positions: number[] = []
  for (const [position, { sharedIndex }] of field.items.entries()) positions[sharedIndex] = position
  return { field, items: indexItems(field.items), positions }
}

function createLine(
  type: string,
  items: readonly (number | null)[],
  dataField: number | null,
): PivotLineJson {
  return dataField === null ? { type, items } : { type, items, dataField }
}

/** Errors come last both ways. */
function compareMeasures(a: number | string, b: number | string, direction: number): number {
  if (typeof a === 'number' && typeof b === 'number') return (a - b) * direction
  return Number(typeof a === 'string') - Number(typeof b === 'string')
}
