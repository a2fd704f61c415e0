/*
 * Converts slides of a single paragraph and checks where a wrapped line that has only small
 * letters gets an unseen one as large as the paragraph's largest.
 */
import { expect, it } from 'vitest'
import { markedSize } from '../../fonts/size-mark.ts'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

/**
 * `sz` counts hundredths of a point, so `size` has to be in whole points: 40 becomes 4000.
 */
const run = (text: string, size: number) => `<a:r><a:rPr sz="${size}00"/><a:t>${text}</a:t></a:r>`

function piecesIn(distance: string, runs: string) {
  const paragraph = `<a:p><a:pPr><a:lnSpc>${distance}</a:lnSpc></a:pPr>${runs}</a:p>`
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 200, 200), paragraph)] })
  return nodesOfType(objects()[0]!, 'text').map(({ text, marks }) => [text, markedSize(marks)])
}

it('keeps lines of small letters as far apart as the file says, below one with larger ones', () => {
  const words = run('42 ', 40) + run('families moved in', 16)
  // Without it, the second line would be less than half as high as the first.
  expect(piecesIn('<a:spcPts val="2400"/>', words)).toEqual([
    ['42 ', 40],
    ['families moved', 16],
    ['\u2060', 40],
    [' in', 16],
  ])
  expect(piecesIn('<a:spcPct val="100000"/>', words)).toHaveLength(2)
  // Letters of one size need no joiner, so the run stays whole.
  expect(
    piecesIn('<a:spcPts val="2400"/>', run('families moved into new houses', 16)),
  ).toHaveLength(1)
  const [, , joiner, rest] = piecesIn(
    '<a:spcPts val="2400"/>',
    run('四', 60) + run('世帯が川沿いの新しい家に引っ越しました', 16),
  )
  expect(joiner).toEqual(['\u2060', 60])
  // East Asian text has no spaces, so the joiner comes behind one letter of the second line, not
  // behind the whole sentence.
  expect(rest![0]!.toString().length).toBeGreaterThan(3)
})
