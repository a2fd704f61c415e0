/*
 * Measures in a real page how long a select takes to open and close its list, and to show the
 * match for a typed text. The selects are mounted once per group, outside the measured functions,
 * so mounting isn't counted. Progress is checked once a frame, so results come in steps of frames,
 * and a benchmark of bare frames stands beside them for comparison.
 */
import { bench, describe } from 'vitest'
import { type ComponentPublicInstance, createApp, h } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { IconManagerPlugin } from '#kit/core/icon/icon-manager.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { SingleSelect } from './single-select.tsx'

document.documentElement.style.overflow = 'hidden'

type Select = ComponentPublicInstance & InstanceType<typeof SingleSelect>

const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))

function showSelect(optionCount: number): Select {
  const options = Array.from({ length: optionCount }, (_, i) => ({ label: `Row ${i}`, value: i }))
  const props = { options, modelValue: 5, editable: true, virtualScrollbar: true }
  const app = createApp({ render: () => h(SingleSelect, { ref: 'select', ...props }) })
  app.use(AlignManagerPlugin).use(PopupManagerPlugin).use(IconManagerPlugin, { iconType: 'svg' })
  const page = app.mount(document.body.appendChild(document.createElement('div')))
  return page.$refs.select as Select
}

/** Frames are counted until the row of this text is to be seen. */
async function untilShown(select: Select, text: string): Promise<void> {
  // Before the list exists this gives undefined, which counts as not shown. The text must belong
  // to a row that the list will draw, as the loop ends on nothing else.
  const isShown = () => {
    const list = select.list()?.$el as HTMLElement | undefined
    return list?.style.visibility === '' && list.textContent?.includes(text)
  }
  while (!isShown()) await nextFrame()
}

async function openAndClose(select: Select): Promise<void> {
  select.openDropdown('all')
  await untilShown(select, 'Row 5')
  select.closeDropdown()
  // Waiting here counts the frame after closing as part of the same run.
  await nextFrame()
}

async function type(select: Select, text: string): Promise<void> {
  select.openDropdown('keyword')
  select.setDisplay(text)
  await untilShown(select, `Row ${text}`)
}

describe('opening a list, and the frame after it is closed', () => {
  const short = showSelect(10)
  const long = showSelect(10_000)
  bench('three frames', async () => {
    for (let frame = 0; frame < 3; frame += 1) await nextFrame()
  })
  bench('10 options', () => openAndClose(short))
  bench('10,000 options', () => openAndClose(long))
})

describe('showing what matches the next character among 10,000 options', () => {
  const select = showSelect(10_000)
  let round = 0
  bench('one frame', async () => {
    await nextFrame()
  })
  bench('typing', async () => {
    round += 1
    // Gives 901 in the first round, 999 in the 99th and 900 in the 100th, so each text differs
    // from the one before and the wait can't end on the previous result.
    await type(select, String(900 + (round % 100)))
  })
})
