import type { InlineResult } from '#common/text/lines/line-results.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { lastSegment } from '#office/view/core/pm-element/segments.ts'
import { getLineResult, lineIndexOf } from '../../lines/element-results.ts'
import { BlockFiller } from './block-filler.ts'
import { type BlockCut, type BlockFit, FillResult, type Fit, Need, type NeedType } from './fit.ts'

/** px that a picture has to be high for each line of text that it counts as. Equations in a line are lower. */
const heightForLine = 40

/**
 * Cuts paragraphs between lines, but leaves no widows and orphans: too few lines on one side. A picture that fits is
 * enough, and another one may begin the next page.
 */
export class ParagraphFiller extends BlockFiller {
  override measure(paragraph: Element, space: number, need: NeedType): Fit {
    const isTooHigh = need !== Need.SOMETHING && this.spaceFiller.cells.isTooHigh(paragraph, space)
    return isTooHigh ? FillResult.NONE : super.measure(paragraph, space, need)
  }

  protected override measureChildren(paragraph: Element, space: number, need: NeedType): BlockFit {
    const fit = super.measureChildren(paragraph, space, need)
    if (fit === FillResult.ALL || fit === FillResult.NONE || this.spaceFiller.endsAnywhere)
      return fit
    const kept = this.#keepLines(paragraph, fit)
    return kept === FillResult.NONE && need !== Need.NOTHING ? fit : kept
  }

  #keepLines(paragraph: Element, cut: BlockCut): BlockFit {
    const { linesTogether } = peekRecord(paragraph)!.node!.attrs
    const fewest = (linesTogether as number | undefined) ?? this.spaceFiller.linesTogether
    const above = lineIndexOf(cut.child)
    const lastLine = findChildContainer(lastSegment(paragraph))?.lastElementChild
    const last = lastLine ? lineIndexOf(lastLine) : undefined
    if (fewest < 2 || above === undefined || last === undefined) return cut
    const hasPicture = (line: Element) => hasPictureFor(fewest, line)
    const before = cut.child.previousElementSibling
    if (before && hasPicture(before) && hasPicture(cut.child)) return cut
    // So many lines of the paragraph may stand above the cut: enough are left below it.
    const kept = Math.min(above, last + 1 - fewest)
    let child: Element | null = cut.child
    for (let index = above; child && index > kept; index--) child = child.previousElementSibling
    const lastKept = child?.previousElementSibling
    if (!child || !lastKept) return FillResult.NONE
    return kept >= fewest || hasPicture(lastKept) ? { child } : FillResult.NONE
  }
}

/** Whether the line holds a picture that counts as so many lines of text. */
function hasPictureFor(lines: number, line: Element): boolean {
  const least = lines * heightForLine
  const isPicture = ({ item, metrics }: InlineResult) =>
    item.type === 'object' && metrics.height >= least
  return getLineResult(line)?.inlines.some(isPicture) === true
}
