/*
 * Fits the indicators to documents laid out in pages. One mixin is put over the selection,
 * collaborator and drop controls: it gives floating drawings a caret of their own and cuts a text
 * selection down to the part on the pages in view. What was cut is flagged with `update` and the
 * pages it was drawn for, so that `canUpdate` can tell when other pages call for a new drawing.
 * The plugin creates these controls in place of the plain ones and, in an editor, asks for that
 * check when the page view changes.
 */
import type { KindName } from '#office/model/schema/kinds.ts'
import type { MultiBreakGraphSelection } from '#office/model/selection/multi-inline-selection.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { MultiTextSelection } from '#office/model/selection/multi-text-selection.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { covers, type PageRange } from '#office/view/plugins/page-range.ts'
import { CollabIndicatorControl } from './collab-control.ts'
import { DropIndicatorControl } from './drop-control.ts'
import type { Indicator } from './indicator.ts'
import type { BoundSelection, IndicatorControl } from './indicator-control.ts'
import type { IndicatorData, IndicatorOptions } from './indicator-options.ts'
import { IndicatorPlugin } from './indicator-plugin.ts'
import { SelectionIndicatorControl } from './selection-control.ts'
import { findTextOnPages } from './text-on-pages.ts'

// biome-ignore lint/suspicious/noExplicitAny: TypeScript takes only a constructor of `any[]` for a mixin's
type ControlClass = abstract new (...args: any[]) => IndicatorControl

/** What documents add to each control: drawings that float over the pages, and pages that aren't drawn. */
function documentIndicatorControlMixin<B extends ControlClass>(Base: B) {
  abstract class DocumentIndicatorControl extends Base {
    override createIndicator(
      selection: MultiSelection,
      options: IndicatorOptions,
    ): Indicator | undefined {
      return selection.is('BreakGraph')
        ? this.createBreakGraphIndicator(selection, options)
        : super.createIndicator(selection, options)
    }

    /** A caret at the left side of a floating drawing, as high as the drawing. */
    createBreakGraphIndicator(
      selection: MultiBreakGraphSelection,
      options: IndicatorOptions,
    ): Indicator {
      // Made first, so that a drawing without a place in the layout, or on a page without an
      // element, yields an empty indicator and not `undefined`.
      const indicator = this.initIndicator(false)
      const paginator = this.pm.getPlugin('paginator')
      const area = this.pm.doc.queryChildNode('EditArea')
      const blocker = paginator?.getBlocker(selection.node().getAttrValue<string>('id') ?? '')
      if (!paginator || !blocker || !area?.dom) return indicator
      if (!paginator.getPageDOM(blocker.page_index)) return indicator
      const { left } = paginator.getPagePadding(blocker.page_index)
      const top = paginator.topFromPageIndex(blocker.page_index, true)
      // From the page to the wrapper: a drawing at 150 on a page with 96 of left padding gets 54,
      // and an `inner_top` of 40 on a page that starts at 1000 gets 1040.
      const rect = {
        left: blocker.rect.left - left,
        top: top + blocker.inner_top,
        right: blocker.rect.right - left,
        bottom: top + blocker.inner_bottom,
      }
      const wrapper = area.type.getIndicatorWrapperDOM(area.dom)
      wrapper?.append(indicator.add({ ...options, rect }))
      return indicator
    }

    get #pageView(): PageRange | undefined {
      return this.pm.getPlugin('page_display')?.getPageView()
    }

    override boundSelection(selection: MultiSelection): BoundSelection | undefined {
      const bound = super.boundSelection(selection)
      const view_page = this.#pageView
      // Without a page view nothing is cut, and `view_page` stays absent.
      if (!view_page || !bound?.sel) return bound
      const { sel } = bound
      if (sel.is('PageNumber')) return undefined
      const isInText = sel.is('Text') && sel.$editor?.self?.is('EditArea')
      // The spread comes last to let `#clip` replace `sel` and `update`. For text outside the edit
      // area it spreads `false`, which adds nothing.
      return { ...bound, view_page, ...(isInText && this.#clip(sel, view_page)) }
    }

    /** To the text that is drawn. */
    #clip(selection: MultiTextSelection, view: PageRange): BoundSelection {
      const shown = findTextOnPages(this.pm, view)
      const { anchor, head, from, to } = selection.selection()
      // `update` is true although nothing shows, or the selection would not appear once its pages
      // come into view.
      if (!shown || to < shown.from || from > shown.to) return { sel: undefined, update: true }
      if (from >= shown.from && to <= shown.to) return { sel: selection }
      // Both ends are clamped by themselves, which keeps the direction: with 100 to 200 shown,
      // anchor 250 and head 150 become 200 and 150.
      const clamp = (pos: number) => Math.min(Math.max(pos, shown.from), shown.to)
      const clipped = TextSelection.create(this.pm.doc, clamp(anchor), clamp(head))
      return { sel: clipped.toMultiSelection(selection.defaultOptions), update: true }
    }

    override canUpdate(data: IndicatorData): boolean {
      const view = this.#pageView
      // Already drawn for at least these pages, it would come out the same.
      const isSame = view && data.view_page && covers(data.view_page, view)
      return !isSame && super.canUpdate(data)
    }
  }
  return DocumentIndicatorControl
}

const objectKinds: readonly KindName[] = ['Chart', 'Image', 'Drawing']

class DocumentSelectionControl extends documentIndicatorControlMixin(SelectionIndicatorControl) {
  /** Objects in a line show by themselves that they are selected. */
  override boundSelection(selection: MultiSelection): BoundSelection | undefined {
    // Passes by the mixin: no `view_page` is set and `update` is false, so `canUpdate` refuses it
    // and a change of pages leaves it alone.
    if (selection.is('BreakGraph')) return { sel: selection, update: false }
    const current = selection.is('InlineNode') ? selection.selection().$from.self : null
    const isObject = objectKinds.some(kind => current?.is(kind))
    // `undefined` drops only the indicator; `_create` still keeps the selection in its data.
    return isObject ? undefined : super.boundSelection(selection)
  }
}

class DocumentCollabControl extends documentIndicatorControlMixin(CollabIndicatorControl) {
  override boundSelection(selection: MultiSelection): BoundSelection | undefined {
    if (selection.is('BreakGraph')) return { sel: selection, update: false }
    return super.boundSelection(selection)
  }
}

class DocumentDropControl extends documentIndicatorControlMixin(DropIndicatorControl) {}

export class DocumentIndicatorPlugin extends IndicatorPlugin {
  protected override createSelectionControl(): SelectionIndicatorControl {
    return new DocumentSelectionControl(this.pm, this)
  }

  protected override createCollabControl(): CollabIndicatorControl {
    return new DocumentCollabControl(this.pm, this)
  }

  protected override createDropControl(): DropIndicatorControl {
    // Runs within the base constructor, which has set the selection control by then.
    return new DocumentDropControl(this.pm, this, this.getSelectionControl())
  }

  override bindEvents(): void {
    super.bindEvents()
    const { pm } = this
    if (pm.getMode() !== 'editor') return
    this.bindEvent(pm, 'paginationModeChange', () => {
      // Asks for a new drawing directly, without the check of pages that `canUpdate` makes.
      for (const control of this.drawnControls) control.onTrigger()
    })
    if (!pm.getPlugin('page_display')) return
    this.bindEvent(pm, 'pageViewChange', (view, old) => {
      // When the old pages cover the new ones, no text that was cut can have come into view.
      if (!covers(old, view)) this.triggerUpdateIndicator()
    })
  }
}
