/*
 * Opens a small PDF whose font names a character map, while a spy on `fetch` refuses requests for
 * such maps. One refusal must pass without an error in the log; endless refusals must end in the
 * failed state with one.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { ItemState } from '#om/shell/types/item-state.ts'
import { openPdf, stateIs, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

/** One line in a font that the file only names, with the codes of a character map that it names, too. */
const file = new File(
  [
    `%PDF-1.4
1 0 obj <</Type/Catalog/Pages 2 0 R>> endobj
2 0 obj <</Type/Pages/Kids[3 0 R]/Count 1>> endobj
3 0 obj <</Type/Page/Parent 2 0 R/MediaBox[0 0 200 200]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>> endobj
4 0 obj <</Length 40>> stream
BT /F 20 Tf 10 10 Td <65E5672C> Tj ET   
endstream endobj
5 0 obj <</Type/Font/Subtype/Type0/BaseFont/Ryumin-Light/Encoding/UniJIS-UCS2-H/DescendantFonts[6 0 R]>> endobj
6 0 obj <</Type/Font/Subtype/CIDFontType0/BaseFont/Ryumin-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(Japan1)/Supplement 2>>/FontDescriptor 7 0 R>> endobj
7 0 obj <</Type/FontDescriptor/FontName/Ryumin-Light/Flags 4/FontBBox[0 0 1000 1000]/ItalicAngle 0/Ascent 800/Descent -200/CapHeight 700/StemV 80>> endobj
trailer <</Root 1 0 R>>`,
  ],
  'a.pdf',
)

it('asks for a character map again, and gives the file up when there is none', async () => {
  // Kept before the spy takes its place: `window.fetch` called inside the mock would be the mock
  // itself.
  const load = window.fetch
  let refusals = 1
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async (...request) => {
    // Only requests for maps reach the countdown. From 1, the first is refused and the next goes
    // through.
    const isRefused = String(request[0]).endsWith('.bcmap') && refusals-- > 0
    return isRefused ? new Response('', { status: 503 }) : load(...request)
  })
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  await openPdf(file)
  await vi.waitFor(() => expect(fetch.mock.calls.length).toBeGreaterThan(1))
  expect(log).not.toHaveBeenCalled()

  // Infinity less one is still Infinity, so no number of retries gets a map.
  refusals = Number.POSITIVE_INFINITY
  await openPdf(file)
  await stateIs(ItemState.FAIL)
  expect(log).toHaveBeenCalled()
})
