import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTick } from '#kit/core/icon/icon-registry.ts'
import { voidElement } from '#kit/core/void-element.ts'

registerIcon('select-option-tick', vIconTick)
registerIcon('select-option-untick', voidElement)

/** The tick of a chosen option; the empty icon of any other keeps the texts in one column. */
export function tickIcon(isSelected: boolean | undefined) {
  const name = isSelected ? 'select-option-tick' : 'select-option-untick'
  return { name, class: 'tick-icon', svgIconSet: 'set03' }
}
