/*
 * Checks what OverflowText leaves on screen in boxes of fixed pixel width, where the real layout
 * decides how much fits. One test goes through the ways to choose the end that stays, the other
 * changes the text while it is still being fitted.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { nextFrames } from '#common/testing/next-frames.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { OverflowText } from './overflow-text.tsx'

/** In letters that are 10 px wide each, in a box for `letters` of them and the spacer */
async function shownText(letters: number, props: { content: string } & object): Promise<string> {
  const host = mount(() => (
    <div style={{ width: `${letters * 10 + 2}px`, font: '10px monospace' }}>
      <div style="letter-spacing: calc(10px - 1ch)">
        <OverflowText {...props} />
      </div>
    </div>
  ))
  // The component tries one length after another and waits a tick for each, so the text isn't
  // final right after mounting.
  await nextFrames()
  return host.textContent ?? ''
}

// The three dots take room as well: "quar", "..." and ".docx" make 12 letters. In a box for one
// letter nothing fits, and the dots alone remain.
it.each([
  { letters: 12, content: 'report.docx', tailBeginWith: '.', shown: 'report.docx' },
  { letters: 12, content: 'quarterly-report.docx', tailBeginWith: '.', shown: 'quar....docx' },
  { letters: 8, content: 'quarterly', tailLength: 0, shown: 'quarterly'.slice(0, 5).concat('...') },
  { letters: 6, content: 'quarterly', tailBeginWith: '#', tailLength: 2, shown: 'q...ly' },
  { letters: 1, content: 'quarterly', shown: '...' },
])('shows $content as $shown where $letters letters fit', async ({ letters, shown, ...props }) => {
  expect(await shownText(letters, props)).toBe(shown)
})

it('shows the newest text, whatever is still being fitted', async () => {
  const content = ref('a long text that is cut')
  const host = mount(() => (
    <div style="width: 60px">
      <OverflowText content={content.value} />
    </div>
  ))
  // The first fitting needs several ticks, so the new text arrives before it is done.
  await Promise.resolve()
  content.value = 'new'
  await nextFrames()
  expect(host.textContent).toBe('new')
})
