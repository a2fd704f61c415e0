import type { PivotLineJson } from '../pivot-json.ts'
import type { PivotLineAxis } from '../shown/shown-axis.ts'
import type { DataField } from '../table/field-layout.ts'
import { isAggregation } from './aggregate.ts'
import type { AxisNode } from './axis-tree.ts'
import type { Measure, PivotCalculation } from './pivot-calculation.ts'
import { emptyCell, type ResultCell } from './result-cell.ts'
import { isShownInPercent, showAs } from './show-as.ts'

/** What a line has to do with its values, looked up once and not for each of them */
interface ValueLine {
  readonly node: AxisNode
  /** Place of the data field in the table's list; undefined where the lines of the other axis say it. */
  readonly data: number | undefined
  /** A subtotal may have a function of its own. */
  readonly aggregation: string | undefined
}

interface ShownData {
  readonly field: DataField
  readonly measure: Measure
  /** A number format's code, null for none. */
  readonly numFmt: string | null
}

/** Works out the values where rows and columns of a table meet. */
export class ValueCells {
  readonly #calculation: PivotCalculation
  readonly #data: readonly ShownData[]
  /** Null for rows without values: the totals of some items follow below them. */
  readonly #rows: readonly (ValueLine | null)[]
  readonly #cols: readonly (ValueLine | null)[]
  /** Of subtotals with a function of their own, by that and the data field */
  readonly #ownMeasures = new Map<string, Measure>()

  constructor(calculation: PivotCalculation) {
    const { dataFields, rowItems, colItems } = calculation.table
    const readLine = (axis: PivotLineAxis, line: PivotLineJson): ValueLine | null => {
      // Only rows may show the totals of an item in its own line, above the items that they sum up.
      const total = axis === 'row' ? calculation.findTotal(line) : line.type
      if (total === null) return null
      const aggregation = isAggregation(total) ? total : undefined
      return { node: calculation.findNode(axis, line), data: line.dataField, aggregation }
    }
    this.#calculation = calculation
    this.#data = dataFields.map(field => ({
      field,
      measure: this.#createMeasure(field, field.aggregation),
      numFmt: isShownInPercent(field.displayType) ? '0.00%' : null,
    }))
    this.#rows = rowItems.map(line => readLine('row', line))
    this.#cols = colItems.map(line => readLine('col', line))
  }

  read(row: number, col: number): ResultCell {
    const rowLine = this.#rows[row]
    const colLine = this.#cols[col]
    if (!rowLine || !colLine) return emptyCell
    const data = this.#data.length === 1 ? 0 : (rowLine.data ?? colLine.data)
    const shown = data === undefined ? undefined : this.#data[data]
    if (!shown) return emptyCell
    const aggregation = rowLine.aggregation ?? colLine.aggregation
    const measure = aggregation ? this.#getOwnMeasure(shown.field, aggregation) : shown.measure
    const value = measure(rowLine.node, colLine.node)
    if (value === null) return emptyCell
    return { value, numFmt: typeof value === 'number' ? shown.numFmt : null }
  }

  #getOwnMeasure(field: DataField, aggregation: string): Measure {
    const key = `${aggregation} ${field.id}`
    const known = this.#ownMeasures.get(key)
    if (known) return known
    const measure = this.#createMeasure(field, aggregation)
    this.#ownMeasures.set(key, measure)
    return measure
  }

  #createMeasure(field: DataField, aggregation: string): Measure {
    const measure = this.#calculation.createMeasure(field.fieldId, aggregation)
    return showAs(this.#calculation, field, measure)
  }
}
