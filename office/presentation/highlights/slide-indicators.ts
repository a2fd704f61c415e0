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

/** What presentations add to each control: text on another slide than the one in view isn't marked. */
function SlideIndicators<B extends ControlClass>(Base: B) {
  abstract class SlideIndicatorControl extends Base {
    override boundSelection(selection: MultiSelection): BoundSelection | undefined {
      const view = this.pm.getPlugin('slide_view')
      const isElsewhere =
        view &&
        selection.$editor &&
        selection.$from().findIndex('SlideContainer') !== view.getSlideIndex()
      return isElsewhere ? { sel: undefined, update: true } : super.boundSelection(selection)
    }
  }
  return SlideIndicatorControl
}

class SlideSelectionIndicatorControl extends SlideIndicators(SelectionIndicatorControl) {
  /** The text of a placeholder is selected as a whole, also where there is none. */
  override createTextIndicator(selection: MultiSelection, options: IndicatorOptions): Indicator {
    return selection.is('HolderText')
      ? this.createTextOverlay(selection, options)
      : super.createTextIndicator(selection, options)
  }
}

interface SlideIndicatorOptions extends IndicatorOptions {
  /** false: no outlines around selected objects; a record changes how they look */
  readonly floating_highlight?: boolean | Partial<ObjectHighlight>
}

interface OutlinedObjects {
  readonly highlight: ObjectHighlight
  readonly selection: MultiFloatingSelection
  readonly label: ObjectLabel
}

/** Collaborators are also shown by outlines around the objects that they have selected. */
class SlideCollabIndicatorControl extends SlideIndicators(CollabIndicatorControl) {
  readonly #outlined = new WeakMap<IndicatorData, OutlinedObjects>()

  override create(
    selection: MultiSelection,
    options: SlideIndicatorOptions,
  ): IndicatorData | undefined {
    const data = super.create(selection, options)
    const look = options.floating_highlight
    if (look === false) return data
    const action = this.pm.getAction('floating') as FloatingAction | undefined
    const objects = data && !data.update && action?.findFloatingSelection(selection)
    if (!objects) return data
    const label = new ObjectLabel(objects, options)
    const highlight: ObjectHighlight = {
      sel: objects,
      color: options.color ?? '',
      rank: 1,
      class_name: 'orli-o-slide-floating-obj-other-selection-highlight',
      onMouseOver: label.show,
      onMouseOut: label.hide,
      ...(typeof look === 'object' && look),
    }
    for (const node of objects.toNodeArray()) highlightedType(node)?.showHighlight(node, highlight)
    this.#outlined.set(data, { highlight, selection: objects, label })
    return data
  }

  override clear(id: string | number): void {
    const data = this.getIndicatorData(id)
    const outlined = data && this.#outlined.get(data)
    if (outlined) {
      const { highlight, selection, label } = outlined
      for (const node of selection.toNodeArray()) {
        highlightedType(node)?.removeHighlight(node, highlight)
      }
      label.clear()
    }
    super.clear(id)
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
    this.bindEvent(this.pm, 'slideViewChange', () => this.triggerUpdateIndicator(false))
  }
}
