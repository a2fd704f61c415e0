import { readVmlFlag } from '../../drawing/vml/read-vml-values.ts'
import { readStyle } from '../../drawing/vml/style.ts'
import { localChild } from '../../xml/local-name.ts'
import { ownText, type XmlElement } from '../../xml/xml-element.ts'
import { readLabel } from './control-label.ts'

/** What a control says, as markup, and its state. */
interface ControlLook {
  readonly label: string
  readonly isChecked: boolean
  /** It runs from left to right instead of down. */
  readonly isLying: boolean
  /** from 0 to 1: how far it is scrolled */
  readonly scrolled: number
  /** the colour behind its text, where it has one of its own */
  readonly ground: string | undefined
}

const ink = '#444'
/** px of the square that a check box or radio button is drawn in */
const mark = 13
/** px before the square, or before a text without one */
const inset = 2
/** px between the square and its text */
const gap = 4
const framed = (ground: string) =>
  `<rect width="100%" height="100%" fill="${ground}" stroke="${ink}"/>`
const frame = framed('#fff')

/** How controls are drawn, by their kinds in files. Texts aren't stretched, however large the control is. */
const looks = new Map<string, (look: ControlLook) => string>([
  ['Checkbox', ({ label, isChecked }) => marked(label, box + (isChecked ? tick : ''))],
  ['Radio', ({ label, isChecked }) => marked(label, ring + (isChecked ? dot : ''))],
  ['GBox', ({ label }) => drawGroup(label)],
  ['Button', ({ label, ground = '#eee' }) => framed(ground) + written(label, 'center')],
  ['Label', ({ label }) => written(label, 'flex-start')],
  ['Edit', ({ label, ground = '#fff' }) => framed(ground) + written(label, 'flex-start')],
  ['List', () => frame],
  ['Spin', ({ isLying }) => drawSpinButtons(isLying)],
  ['Scroll', drawScrollBar],
  ['Drop', drawChoice],
])

const box = `<path d="M1.5 1.5h10v10h-10z" fill="#fff" stroke="${ink}"/>`
const tick = `<path d="M3.5 6.5l2.5 2.5 4-5" stroke="${ink}" stroke-width="2"/>`
const ring = `<circle cx="6.5" cy="6.5" r="5" fill="#fff" stroke="${ink}"/>`
const dot = `<circle cx="6.5" cy="6.5" r="2.5" fill="${ink}"/>`
const arrow = `<path d="M-13 -2h8l-4 5z" fill="${ink}"/>`

function drawChoice({ label, ground = '#fff' }: ControlLook): string {
  const text = label && written(label, 'flex-start')
  return `${framed(ground)}${text}<svg x="100%" y="50%" overflow="visible">${arrow}</svg>`
}

/** A form control without a picture of its own, as an SVG text. Undefined for kinds that show nothing. */
export function drawControl(shape: XmlElement, data: XmlElement): string | undefined {
  const draw = looks.get(data.attributes.ObjectType ?? '')
  if (!draw || readStyle(shape).get('visibility') === 'hidden') return undefined
  const state = localChild(data, 'Checked')
  const isChecked = state !== undefined && ownText(state).trim() !== '0'
  const { filled, fillcolor = '' } = shape.attributes
  const color = /^#(?:[\da-f]{3}){1,2}\b/i.exec(fillcolor)?.[0]
  const ground = color && readVmlFlag(filled, true) ? color : undefined
  const behind = ground ? `<rect width="100%" height="100%" fill="${ground}"/>` : ''
  const isLying = localChild(data, 'Horiz') !== undefined
  const scrolled = readScrolled(data)
  const content = draw({ label: readLabel(shape), isChecked, isLying, scrolled, ground })
  return `<svg xmlns="http://www.w3.org/2000/svg" fill="none">${behind}${content}</svg>`
}

/** 0 for what doesn't scroll. */
function readScrolled(data: XmlElement): number {
  const read = (name: string, usual: number) => {
    const element = localChild(data, name)
    const number = element ? Number(ownText(element)) : usual
    return Number.isFinite(number) ? number : usual
  }
  const [value, least, most] = [read('Val', 0), read('Min', 0), read('Max', 100)]
  return most > least ? Math.min(Math.max((value - least) / (most - least), 0), 1) : 0
}

/** px */
const scrollButton = 16
/** % of a scroll bar: where its thumb begins at either end of the way, and how long it is */
const thumbs = { first: 10, last: 80, length: 10 } as const
const buttonLook = `fill="#eee" stroke="${ink}"`

/** An arrow in the middle of its place, to a side that is so many degrees clockwise from above. */
const arrowAt = (x: string, y: string, degrees: number) =>
  `<svg x="${x}" y="${y}" overflow="visible"><path d="M-4 2h8l-4 -5z" fill="${ink}" transform="rotate(${degrees})"/></svg>`

const drawSpinButtons = (isLying: boolean) =>
  isLying
    ? `<rect width="50%" height="100%" ${buttonLook}/><rect x="50%" width="50%" height="100%" ${buttonLook}/>${arrowAt('25%', '50%', -90)}${arrowAt('75%', '50%', 90)}`
    : `<rect width="100%" height="50%" ${buttonLook}/><rect y="50%" width="100%" height="50%" ${buttonLook}/>${arrowAt('50%', '25%', 0)}${arrowAt('50%', '75%', 180)}`

function drawScrollBar({ isLying, scrolled }: ControlLook): string {
  const [along, length, across] = isLying ? ['x', 'width', 'height'] : ['y', 'height', 'width']
  const turn = isLying ? -90 : 0
  const start = thumbs.first + Math.round((thumbs.last - thumbs.first) * scrolled)
  const thumb = `<rect ${along}="${start}%" ${length}="${thumbs.length}%" ${across}="100%" ${buttonLook}/>`
  // Its middle is `side` px from that end of the bar.
  const buttonAt = (end: string, side: number) => {
    const button = `<rect ${along}="${side - scrollButton / 2}" ${length}="${scrollButton}" ${across}="100%" ${buttonLook}/>`
    const middle = isLying ? [String(side), '50%'] : ['50%', String(side)]
    const arrow = arrowAt(middle[0]!, middle[1]!, side > 0 ? turn : turn + 180)
    return `<svg ${along}="${end}" overflow="visible">${button}${arrow}</svg>`
  }
  return `${frame}${thumb}${buttonAt('0', scrollButton / 2)}${buttonAt('100%', -scrollButton / 2)}`
}

const marked = (label: string, sign: string) =>
  `<svg y="50%" overflow="visible"><g transform="translate(${inset} ${-mark / 2})">${sign}</g></svg>${written(label, 'flex-start', inset + mark + gap)}`

const written = (label: string, justify: string, left = inset) =>
  inPage(
    `<div xmlns="http://www.w3.org/1999/xhtml" style="${usualFont};box-sizing:border-box;height:100%;padding-left:${left}px;display:flex;align-items:center;justify-content:${justify}"><span>${label}</span></div>`,
  )

const drawGroup = (label: string) =>
  inPage(
    `<fieldset xmlns="http://www.w3.org/1999/xhtml" style="${usualFont};box-sizing:border-box;height:100%;margin:0;padding:0 6px;border:1px solid ${ink}"><legend>${label}</legend></fieldset>`,
  )

const usualFont = 'font:8pt/1.2 sans-serif;color:#000'

const inPage = (content: string) =>
  `<foreignObject width="100%" height="100%">${content}</foreignObject>`
