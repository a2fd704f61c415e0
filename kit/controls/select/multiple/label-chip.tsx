/*
 * Draws a single label as a plain function without state: everything it shows, and what happens on
 * removal, comes in through `chip`. The caller's listeners and key go on the outer element, and
 * the removing icon calls `onRemove`.
 */
import { withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconLabelRemove } from '#kit/core/icon/icon-registry.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import type { SelectOption } from '../select-option.ts'

registerIcon('multiple-select-label-remove', vIconLabelRemove)

interface LabelChip {
  readonly label: SelectOption
  readonly text: string
  readonly textId: string
  readonly automationId: string
  /**
   * Greys the chip's icon and leaves out the one that removes the label.
   */
  readonly isDisabled: boolean
  readonly isHighlighted: boolean
  readonly tip: TooltipValue
  /** What a screen reader says of the icon that removes the label */
  readonly removeName: string
  readonly onRemove: () => void
  /** Listeners and the key of the whole chip */
  readonly root: Readonly<Record<string, unknown>>
  /** What stands before the text */
  readonly prefix: unknown
}

/** One chosen option in the field of a multiple select, with an icon that removes it. */
export function labelChip(chip: LabelChip) {
  const { label, isDisabled, onRemove } = chip
  const { labelIcon } = label
  const labelClass = [
    'v-multiselect-item-wrapper',
    label.labelCls,
    {
      'v-multiselect-item-disabled': isDisabled,
      'v-multiselect-item-invalid': label.type === 'invalid',
      selected: chip.isHighlighted,
      'has-icon': Boolean(labelIcon),
    },
  ]
  // A `labelIcon` that is an object is spread last, so it can replace the class and `disabled` set
  // here; anything else is taken as an icon name in "set11". Without a `labelIcon` this is built
  // but not drawn.
  const icon = {
    class: 'v-multiselect-item-label-icon',
    disabled: isDisabled,
    ...(typeof labelIcon === 'object' ? labelIcon : { name: labelIcon, svgIconSet: 'set11' }),
  }
  const removeIcon = {
    name: 'multiple-select-label-remove',
    svgIconSet: 'set11',
    class: 'v-multiselect-item-remove',
    role: 'button',
    ariaLabel: chip.removeName,
    onClick: (event: MouseEvent) => {
      // Otherwise the click would go on to the listeners in `root`, on a label that is just being
      // removed.
      event.stopPropagation()
      onRemove()
    },
  }
  // `withDirectives` works only during a component's render, so this function must be called from
  // there. The tooltip belongs to the text alone, the automation id to the whole chip.
  return withDirectives(
    <div class={labelClass} {...chip.root}>
      {chip.prefix}
      {Boolean(labelIcon) && <Icon {...icon} />}
      {withDirectives(
        <div id={chip.textId} class="v-multiselect-item-label">
          {chip.text}
        </div>,
        [[tooltip, chip.tip]],
      )}
      {!isDisabled && <Icon {...removeIcon} />}
    </div>,
    [[orliId, chip.automationId]],
  )
}
