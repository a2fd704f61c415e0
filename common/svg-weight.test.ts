/*
 * Builds drawings from repeated pieces and compares the verdict of `isLightSvg` with the expected
 * one. Those to be refused go over a limit by weight or by depth, so they depend on the limits in
 * `svg-weight.ts`.
 */
import { expect, it } from 'vitest'
import { isLightSvg } from './svg-weight.ts'

const svg = (content: string) =>
  `<!DOCTYPE svg><svg xmlns="http://www.w3.org/2000/svg">${content}</svg>`
const steps = (count: number, step: (at: number) => string) =>
  Array.from({ length: count }, (_, at) => step(at)).join('')
/** Each group draws the one before ten times. */
const bomb = svg(
  `<rect id="u0"/>${steps(6, at => `<g id="u${at + 1}">${`<use href="#u${at}"/>`.repeat(10)}</g>`)}`,
)

// The limits are 100,000 elements and a depth of 200. In `bomb`, "u1" weighs 11 + 10 × 1 = 21,
// "u2" 11 + 10 × 21 = 221, and "u5" 222,221, which is too much already. The plain drawing stays
// under with 50,001, as its `url(#a)` leads to no part.
it.each([
  ['a large plain drawing', svg('<path d="M0 0h1" fill="url(#a)"/>'.repeat(50_000)), true],
  ['a part that uses itself', svg('<g id="a"><use href="#a"/></g>'), true],
  ['parts used tenfold over and over', bomb, false],
  [
    'such a drawing inside another one',
    svg(`<image href="data:image/svg+xml;base64,${btoa(bomb)}"/>`),
    false,
  ],
  [
    'a long chain of clips',
    svg(steps(1000, at => `<clipPath id="c${at + 1}" clip-path="url(#c${at})"><rect/></clipPath>`)),
    false,
  ],
  [
    'the same by style rules',
    svg(
      `<style>${steps(1000, at => `.c${at + 1}{clip-path:url(#c${at})}`)}</style>` +
        steps(1000, at => `<clipPath id="c${at}" class="c${at}"><rect/></clipPath>`),
    ),
    false,
  ],
  [
    'many parts with a long filter each',
    svg(
      `<filter id="f">${'<feGaussianBlur stdDeviation="99"/>'.repeat(90)}</filter>` +
        '<rect filter="url(#f)"/>'.repeat(100),
    ),
    false,
  ],
  ['a text of millions of letters', svg(`<text>${'lorem '.repeat(300_000)}</text>`), false],
  ['elements nested too deeply', svg(`${'<g>'.repeat(1000)}${'</g>'.repeat(1000)}`), false],
])('tells whether %s can be drawn at once', (_, text, isLight) => {
  expect(isLightSvg(text)).toBe(isLight)
})
