import { debounce } from 'es-toolkit'
import { onMounted, type Ref, watch } from 'vue'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { ElementSize } from '#om/shell/components/element-size.ts'
import { measurePieces } from './pieces-in-view.ts'
import type { TextStage } from './render-text.ts'

interface MeasuredText {
  readonly block: Ref<HTMLElement | null>
  /** of the text, in px */
  readonly size: ElementSize
  /** null while elements are made */
  readonly shown: Ref<TextStage | null>
  /** Does something that moves the text, which stays where the reader is. */
  readonly holdStill: (move: () => void) => Promise<void>
}

/** ms without a further change, such as the next step of a zoom */
const restTime = 200

/** Has the scroll bar tell the length of a text whose pieces out of view aren't laid out with each change. */
export function useExactHeights({ block, size, shown, holdStill }: MeasuredText): void {
  let runCount = 0
  const measure = async (): Promise<void> => {
    runCount += 1
    const run = runCount
    const text = block.value
    if (!text || !shown.value || !size.width.value) return
    const apply = await runInSlices(measurePieces(text), () => run === runCount)
    if (!apply) return
    await holdStill(() => {
      apply()
      // The sheet is as high at once. The observer that else keeps the size speaks only after the next layout.
      size.height.value = text.offsetHeight
    })
  }
  const measureLater = debounce(measure, restTime)
  watch([size.width, shown], measureLater)
  onMounted(() => {
    // Pictures that have come, and parts that are opened. Neither event bubbles.
    for (const type of ['load', 'error', 'toggle']) {
      block.value!.addEventListener(type, measureLater, { capture: true })
    }
  })
}
