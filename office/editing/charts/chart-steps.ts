/*
 * Changes a chart node's attributes by steps that can be applied, undone and mapped. A transform
 * method gets the position before a chart, works out where the chart ends and builds a step over
 * exactly that range. When the step is applied, the shared base class looks the chart up again,
 * asks the concrete step for the changed attributes and puts a copy with the same content in the
 * chart's place. The inverse is worked out from the chart as it was before the step, since the old
 * configuration or cell value is read from there.
 */
import '#office/drawing/chart/commands.ts'
import type { DataTable } from '#office/drawing/chart/chart-data.ts'
import type { CommandRecord } from '#office/drawing/chart/command-record.ts'
import { ChartNodeModel } from '#office/drawing/chart/node-model.ts'
import { ensureString, isNumber } from '#office/drawing/chart/values.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { mixinClassMembers } from '#office/model/mixins/mixin.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { PathStep } from '../steps/path-step.ts'
import type { Step, StepJson, StepOutcome } from '../steps/step.ts'
import { StepError } from '../steps/step-error.ts'
import { Transform } from '../transforms/transform.ts'

/** A change of the chart that a range covers exactly. */
abstract class ChartNodeStep extends PathStep {
  /**
   * Null stands for a missing node and for a node of another type alike. `doApply` turns it into a
   * failure, `doInvert` into "no inverse".
   */
  checkChartNode(doc: RootNode, from: number, to?: number | null): Node | null {
    const node = this.checkNode(doc, from, to)
    return node && isChartType(node.type) ? node : null
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const chart = this.checkChartNode(doc, this.from, this.to)
    if (!chart) throw new StepError('No valid node in given `from`.')
    const changes = this.changeChart(chart)
    // Having nothing to change is a success here: the very same document comes back, not a copy.
    if (!changes) return doc
    return doc.replace(this.from, this.to, Slice.from(chart.copy(chart.content, changes)))
  }

  protected override doInvert(doc: RootNode): Step | null {
    const chart = this.checkChartNode(doc, this.from, this.to)
    return chart && this.invertChart(chart)
  }

  /**
   * Only the range moves with other changes; what the step does to the chart stays the same. Once
   * the chart's range is deleted, the step is dropped.
   */
  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = this.mapRange(mapping)
    return deleted ? null : this.with({ from, to })
  }

  /** The attributes that the step changes, null when there is nothing to do. */
  protected abstract changeChart(chart: Node): Readonly<Record<string, unknown>> | null
  /**
   * Gets the chart as it was before the step; null means that the step cannot be undone.
   */
  protected abstract invertChart(chart: Node): Step | null
}

/** Applies commands to a chart's configuration, all or none. */
export class SetChartConfigStep extends ChartNodeStep {
  readonly cmds: readonly CommandRecord[]

  constructor(from: number, to: number, cmds: CommandRecord | readonly CommandRecord[]) {
    super(from, to)
    // Takes one command or a list: `a` and `[a]` both end up as `[a]`, since `flat` opens one
    // level only.
    this.cmds = [cmds].flat()
  }

  static override fromJSON(_schema: Schema, json: StepJson): SetChartConfigStep {
    const { from, to, cmds } = json
    return new SetChartConfigStep(from as number, to as number, cmds as CommandRecord[])
  }

  protected override changeChart(chart: Node): { readonly config: unknown } {
    // The commands run in order on one model, so each sees what the earlier ones did. The
    // configuration is read only after the last one; a refused command throws before that, and the
    // document keeps its old chart.
    const model = ChartNodeModel.fromNode(chart)
    for (const [index, { name, args }] of this.cmds.entries()) {
      if (model.apply(name, args)) continue
      // Apps know this message. It has "[object Object]" for each command, so only the index tells which one it was.
      throw new StepError(`Invalid command at index ${index} of commands (${this.cmds}).`)
    }
    return { config: model.getChartCfg() }
  }

  /** What a command changes may depend on those before it: a colour is a slice's once the chart is a pie. */
  protected override invertChart(chart: Node): Step | null {
    const model = ChartNodeModel.fromNode(chart)
    const undo: CommandRecord[][] = []
    for (const { name, args } of this.cmds) {
      // The inverse has to be taken before the command runs on the model, while the model still
      // has the old state. A single command without an inverse leaves the whole step without one.
      const inverse = model.invert(name, args)
      if (!inverse) return null
      undo.push(inverse)
      model.apply(name, args)
    }
    // The groups are reversed but keep their inner order: inverses `[a1, a2]` and `[b1]` of two
    // commands become `b1, a1, a2`.
    return new SetChartConfigStep(this.from, this.to, undo.reverse().flat())
  }
}

/** Sets one cell of a chart's data; a cell outside the table is left alone. */
export class SetChartDataValueStep extends ChartNodeStep {
  readonly row: number
  readonly col: number
  readonly value: number | string

  /** Steps hold numbers and texts alone: an empty cell becomes an empty text, also where undoing brings it back. */
  constructor(from: number, to: number, row: number, col: number, value: unknown) {
    super(from, to)
    this.row = row
    this.col = col
    this.value = isNumber(value) ? value : ensureString(value)
  }

  static override fromJSON(_schema: Schema, json: StepJson): SetChartDataValueStep {
    const { from, to, row, col, value } = json as StepJson & Record<'from' | 'to', number>
    return new SetChartDataValueStep(from, to, row as number, col as number, value)
  }

  protected override changeChart(chart: Node): { readonly data: DataTable } | null {
    const table = this.#findTable(chart)
    if (!table) return null
    // `toSpliced` copies, so the row and table that the old document holds stay as they were. With
    // row 1, column 0 and value 7, `[['a', 'b'], [3, 4]]` gives `[['a', 'b'], [7, 4]]`.
    const row = table[this.row]!.toSpliced(this.col, 1, this.value)
    return { data: table.toSpliced(this.row, 1, row) }
  }

  protected override invertChart(chart: Node): Step | null {
    const { from, to, row, col } = this
    const table = this.#findTable(chart)
    return table && new SetChartDataValueStep(from, to, row, col, table[row]![col])
  }

  /** The chart's table if it has the cell. */
  #findTable(chart: Node): DataTable | null {
    const table = chart.getAttrValue<DataTable | null>('data')
    const cells = table?.[this.row]
    // `in` asks whether the index exists, not what the cell holds: a cell with null can be set,
    // while in a row of two cells neither column 2 nor column -1 can.
    return cells && this.col in cells ? table : null
  }
}

// These names identify the steps in stored JSON, so renaming one cuts off the steps already saved
// under it.
SetChartConfigStep.register('setChartConfig')
SetChartDataValueStep.register('setChartDataValue')

/**
 * Tells the type checker about the methods that the mixin below adds at run time; the signatures
 * in both places must agree.
 */
declare module '../transforms/installed-operations.ts' {
  interface InstalledOperations {
    setChartConfig(pos: number, cmdName: string, args?: readonly unknown[]): this
    setChartDataValue(pos: number, row: number, col: number, value: unknown): this
  }
}

mixinClassMembers(Transform, {
  setChartConfig(pos: number, cmdName: string, args?: readonly unknown[]) {
    // An unknown name is refused before any step exists. The arguments are passed on unchecked and
    // are judged when the step is applied.
    if (!ChartNodeModel.checkCmdName(cmdName)) {
      throw new RangeError(`Given command name ${cmdName} is invalid.`)
    }
    const end = findChartEnd(this.doc, pos)
    return this.step(new SetChartConfigStep(pos, end, { name: cmdName, args }))
  },

  setChartDataValue(pos: number, row: number, col: number, value: unknown) {
    const end = findChartEnd(this.doc, pos)
    return this.step(new SetChartDataValueStep(pos, end, row, col, value))
  },
})

/**
 * `pos` is the position right before the chart: a chart of size 1 at position 7 ends at 8.
 */
function findChartEnd(doc: RootNode, pos: number): number {
  const chart = doc.resolve(pos).self
  if (!chart || !isChartType(chart.type)) throw new RangeError('No chart node at given position')
  return pos + chart.nodeSize
}

function isChartType(type: NodeType): boolean {
  return 'isChart' in type && type.isChart === true
}
