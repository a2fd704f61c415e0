/*
 * Shows tooltips on plain buttons, and popups near the ends of a container. Both parts are built
 * from tables: a key of tips is the label of a button and its value goes to the tooltip directive,
 * while a key of corners is the class and label of a button and its value the alignment of the
 * popup.
 */
import { defineComponent, withDirectives } from 'vue'
import { vButton as Button, type TooltipValue, tooltip } from '../../index.ts'
import { specimen } from './specimen.tsx'

/**
 * Without as const the offset would widen from a pair to number[].
 */
const beside = { attachToElement: true, arrow: true, offset: [0, 0] } as const

/**
 * A value is a plain text or an object; the objects spread beside first, so that members after it
 * could override it.
 */
const tips: Readonly<Record<string, TooltipValue>> = {
  'At the pointer': 'It comes once the pointer rests.',
  Below: { ...beside, align: 't->b', content: 'In the middle, with an arrow' },
  Beside: { ...beside, align: 'tl->tr', content: 'At the end of the line' },
  Information: {
    ...beside,
    align: 'bl->tl',
    type: 'info',
    interactive: true,
    content:
      'Information takes more room than a hint, so that it breaks into lines where it gets longer than that.',
  },
  Error: { ...beside, align: 'bl->tl', type: 'error', content: 'This name is taken.' },
  'On a click': { ...beside, align: 'tl->bl', triggerAction: 'click', content: 'Space works too.' },
}

/**
 * A key such as 'top left' yields two classes, top and left.
 */
const corners = { 'top left': 'tl->bl', 'top right': 'tl->tr', 'bottom left': 'tl->bl' }

/** No functional component: those have no instance, by which a directive finds its app. */
export const PopupsSection = defineComponent(() => () => [
  specimen(
    'Tooltips',
    Object.entries(tips).map(([name, tip]) =>
      withDirectives(
        <button key={name} type="button" class="tip-host">
          {name}
        </button>,
        [[tooltip, tip]],
      ),
    ),
  ),
  specimen(
    'Popups turn to the other side where their container ends',
    <div class="stage">
      {Object.entries(corners).map(([corner, alignment]) => (
        <Button
          key={corner}
          class={corner}
          type="border-dropdown"
          popupContainer=".stage"
          alignment={alignment}
        >
          {{ default: () => corner, dropdown: () => <div class="plain-box">{alignment}</div> }}
        </Button>
      ))}
    </div>,
  ),
])
