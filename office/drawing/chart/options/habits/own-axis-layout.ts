import type { AxisConfig } from '../../config/axis.ts'
import { type AxisGaps, belowPlot, besidePlot } from '../axis-look.ts'
import type { AxisLabels } from '../library-options.ts'
import { breakLines, countRows, cutLines, getWidest, getWidestWord } from '../measure-lines.ts'
import { splitLevels } from '../name-levels.ts'
import { toTextOptions } from '../text-options.ts'
import { AxisLayout } from './axis-layout.ts'
import { leastNameWidth, mostNamesShare, pickLongNames, writeNameLines } from './name-lines.ts'

/** px that the labels of the values take up beside the plot area, as a rule */
const valueLabelWidth = 36
/** px between the names of two categories */
const labelGap = 6

/** Charts that people make here: axes keep fixed distances, whatever their labels say. */
export class OwnAxisLayout extends AxisLayout {
  /** Names whose words all have room go on in a second line, others lean: else some of them would be left out. */
  override fitNames(axis: AxisConfig, gaps: AxisGaps): AxisLabels | undefined {
    const label = axis.ensureLabel()
    const room = this.categoryRoom
    const width = room.width - labelGap
    if (gaps !== belowPlot || label.getRotate() || width < leastNameWidth) return undefined
    const style = toTextOptions(label.ensureTextStyle())
    const names = pickLongNames(this.plot.categories.map(name => splitLevels(name).inner))
    if (getWidestWord(names, style) > width) {
      const longest = getWidest(names, style)
      return longest < room.height * mostNamesShare ? { rotate: 45 } : undefined
    }
    const mostRows = countRows(room.height * mostNamesShare, style)
    return writeNameLines(names, name => cutLines(breakLines(name, style, width), mostRows))
  }

  override getNamesGap(_axis: AxisConfig, gaps: AxisGaps): number {
    return gaps.nameGap
  }

  override thinNumbers(): undefined {}

  override joinSteps(): undefined {}

  override getReach(): readonly [left: number, right: number] {
    return [0, 0]
  }

  protected override getLabelsWidth(): number {
    return valueLabelWidth
  }

  protected override getUsualGap(): number {
    return besidePlot.nameGap
  }

  protected override get hasUprightRoom(): boolean {
    return true
  }
}
