import { CollabIndicatorControl } from '#office/layout/viewer/indicators/collab-control.ts'
import type { Indicator } from '#office/layout/viewer/indicators/indicator.ts'
import type {
  BoundSelection,
  IndicatorControl,
} from '#office/layout/viewer/indicators/indicator-control.ts'
import type {
  IndicatorData,
  IndicatorOptions,
} from '#office/layout/viewer/indicators/indicator-options.ts'
import { IndicatorPlugin } from '#office/layout/viewer/indicators/indicator-plugin.ts'
import { SelectionIndicatorControl } from '#office/layout/viewer/indicators/selection-control.ts'
import type { MultiFloatingSelection } from '#office/model/selection/multi-floating-selection.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { ObjectLabel } from './object-label.ts'
import { highlightedType, type ObjectHighlight } from './outline-highlight.ts'

/** Brought along by editors: finds the objects that a selection is on or in. */
interface FloatingAction {
  findFloatingSelection(selection: MultiSelection): MultiFloatingSelection | undefined
}

// biome-ignore lint/suspicious/noExplicitAny: TypeScript takes only a constructor of `any[]` for a mixin's
type ControlClass = abstract new (...args: any[]) => IndicatorControl

interface SlideIndicatorOptions extends IndicatorOptions {
  /** false: no outlines around selected objects; a record changes how they look */
  readonly floating_highlight?: boolean | Partial<FloatingHighlight>
}

/** How the objects that somebody has selected are outlined. */
interface FloatingHighlight extends ObjectHighlight {
  readonly sel: MultiFloatingSelection
  readonly label?: ObjectLabel
}

interface SlideIndicatorData extends IndicatorData {
  readonly floating_highlight?: FloatingHighlight
}

/**
 * What presentations add to each control: outlines around selected objects, if the control says how these look
 * (`createFloatingHighlightData`), and no marks for text on another slide than the one in view.
 */
function slideIndicatorControlMixin<B extends ControlClass>(Base: B) {
  abstract class SlideIndicatorControl extends Base {
    createFloatingHighlightData(
      _objects: MultiFloatingSelection,
      _options: SlideIndicatorOptions,
    ): FloatingHighlight | undefined {
      return undefined
    }

    override boundSelection(selection: MultiSelection): BoundSelection | undefined {
      const view = this.pm.getPlugin('slide_view')
      const isElsewhere =
        view &&
        selection.$editor &&
        selection.$from().findIndex('SlideContainer') !== view.getSlideIndex()
      return isElsewhere ? { sel: undefined, update: true } : super.boundSelection(selection)
    }

    protected override _create(
      selection: MultiSelection,
      options: SlideIndicatorOptions,
    ): SlideIndicatorData {
      const data = super._create(selection, options)
      const look = options.floating_highlight
      // `update` is set for text on another slide than the one in view.
      if (look === false || data.update) return data
      const action = this.pm.getAction('floating') as FloatingAction | undefined
      const objects = action?.findFloatingSelection(selection)
      const highlight = objects && this.createFloatingHighlightData(objects, options)
      if (!highlight) return data
      return {
        ...data,
        floating_highlight: { ...highlight, ...(typeof look === 'object' && look) },
      }
    }

    protected override _draw(data: SlideIndicatorData): void {
      const highlight = data.floating_highlight
      if (highlight) {
        for (const node of highlight.sel.toNodeArray()) {
          highlightedType(node)?.showHighlight(node, highlight)
        }
      }
      super._draw(data)
    }

    protected override _clear(data: SlideIndicatorData): void {
      const highlight = data.floating_highlight
      if (highlight) {
        for (const node of highlight.sel.toNodeArray()) {
          highlightedType(node)?.removeHighlight(node, highlight)
        }
        highlight.label?.clear()
      }
      super._clear(data)
    }
  }
  return SlideIndicatorControl
}

class SlideSelectionIndicatorControl extends slideIndicatorControlMixin(SelectionIndicatorControl) {
  /** The text of a placeholder is selected as a whole, also where there is none. */
  override createTextIndicator(selection: MultiSelection, options: IndicatorOptions): Indicator {
    return selection.is('HolderText')
      ? this.createTextOverlay(selection, options)
      : super.createTextIndicator(selection, options)
  }
}

/** Lower than what editors give the person's own selection, whose outline is to show where both have selected an object. */
const collaboratorRank = 1

/** Collaborators are also shown by outlines around the objects that they have selected. */
class SlideCollabIndicatorControl extends slideIndicatorControlMixin(CollabIndicatorControl) {
  override createFloatingHighlightData(
    objects: MultiFloatingSelection,
    options: SlideIndicatorOptions,
  ): FloatingHighlight {
    const label = new ObjectLabel(objects, options)
    return {
      sel: objects,
      color: options.color ?? '',
      rank: collaboratorRank,
      class_name: 'orli-o-slide-floating-obj-other-selection-highlight',
      onMouseOver: label.show,
      onMouseOut: label.hide,
      label,
    }
  }
}

export class SlideIndicatorPlugin extends IndicatorPlugin {
  protected override createSelectionControl(): SelectionIndicatorControl {
    return new SlideSelectionIndicatorControl(this.pm, this)
  }

  protected override createCollabControl(): CollabIndicatorControl {
    return new SlideCollabIndicatorControl(this.pm, this)
  }

  override bindEvents(): void {
    super.bindEvents()
    if (!this.pm.getPlugin('slide_view')) return
    // False: this needn't have the view draw. Whoever shows another slide does that.
    this.bindEvent(this.pm, 'slideViewChange', () => this.triggerUpdateIndicator(false))
  }
}
