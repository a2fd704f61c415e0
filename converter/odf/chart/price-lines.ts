import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'

/** Of a day: the first, the lowest, the highest and the last one. Files may leave out the first. */
const pricesOfDay = 4

/**
 * Lines from the lowest price to the highest, and boxes from the first to the last one, where both are among `count` series.
 * `makeGround` writes how a part of the plot looks.
 */
export function makePriceLines(
  plot: XmlElement | undefined,
  count: number,
  makeGround: (part: XmlElement | undefined) => XmlElement | undefined,
): XmlElement[] {
  const find = (name: string) => childElement(plot, `chart:stock-${name}`)
  const boxes = [
    ['c:upBars', find('gain-marker')],
    ['c:downBars', find('loss-marker')],
  ] as const
  const makeBox = ([name, marker]: (typeof boxes)[number]) =>
    makeElement(name, {}, [makeGround(marker)])
  return [
    makeElement('c:hiLowLines', {}, [makeGround(find('range-line'))]),
    ...(count >= pricesOfDay && boxes.some(([, marker]) => marker)
      ? [makeElement('c:upDownBars', {}, boxes.map(makeBox))]
      : []),
  ]
}

/** Without a first price, the last one of each day is a mark on the line between the others. */
export function markClose(series: readonly XmlElement[]): readonly XmlElement[] {
  if (series.length >= pricesOfDay) return series
  const look = makeElement('c:spPr', {}, [makeElement('a:ln', {}, [solidFill('000000')])])
  const marker = makeElement('c:marker', {}, [value('c:symbol', 'dash'), value('c:size', 6), look])
  return series.map((one, at) =>
    at < series.length - 1 ? one : { ...one, children: [marker, ...one.children] },
  )
}
