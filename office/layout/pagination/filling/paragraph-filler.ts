import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { lastSegment } from '#office/view/core/pm-element/segments.ts'
import { BlockFiller } from './block-filler.ts'
import { type BlockCut, FillResult, type Fit, Need, type NeedType } from './fit.ts'

/** Cuts paragraphs between lines, but not so that too few of them are left on one side. */
export class ParagraphFiller extends BlockFiller {
  override measure(paragraph: Element, space: number, need: NeedType): Fit {
    const isTooHigh = need !== Need.SOMETHING && this.fillers.cells.isTooHigh(paragraph, space)
    return isTooHigh ? FillResult.NONE : super.measure(paragraph, space, need)
  }

  protected override measureChildren(paragraph: Element, space: number, need: NeedType): Fit {
    const fit = super.measureChildren(paragraph, space, need)
    if (fit === FillResult.ALL || fit === FillResult.NONE || this.fillers.endsAnywhere) return fit
    const kept = this.#keepLines(paragraph, fit as BlockCut)
    return kept === FillResult.NONE && need !== Need.NOTHING ? fit : kept
  }

  #keepLines(paragraph: Element, cut: BlockCut): Fit {
    const { linesTogether } = peekRecord(paragraph)!.node!.attrs
    const fewest = (linesTogether as number | undefined) ?? this.fillers.linesTogether
    const above = indexOf(cut.child)
    const last = indexOf(findChildContainer(lastSegment(paragraph))?.lastElementChild)
    if (fewest < 2 || above === undefined || last === undefined) return cut
    const kept = Math.min(above, last + 1 - fewest)
    if (kept < fewest) return FillResult.NONE
    let child: Element | null = cut.child
    for (let index = above; child && index > kept; index--) child = child.previousElementSibling
    return child?.previousElementSibling ? { child } : FillResult.NONE
  }
}

/** Among the lines of the whole paragraph. */
function indexOf(line: Element | null | undefined): number | undefined {
  return line ? (peekRecord(line)?.data?.line_index as number | undefined) : undefined
}
