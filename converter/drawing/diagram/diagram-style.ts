import { makeElement } from '../../xml/make-element.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { fromHsl, type PaintColor, parseHex, toHex, toHsl } from '../color/paint-color.ts'
import { type ColorSource, readColor } from '../color/read-color.ts'
import { makeColor } from '../color/solid-fill.ts'

/** How one kind of a diagram's shapes looks where neither the diagram nor its style says so. */
interface UsualLook {
  readonly fill: XmlElement
  readonly line: XmlElement
  readonly text: XmlElement
}

const themed = (name: string, ...changes: (readonly [string, number])[]) =>
  makeElement(
    'a:schemeClr',
    { val: name },
    changes.map(([change, val]) => makeElement(change, { val })),
  )

const pale = themed('accent1', ['a:alpha', 90000], ['a:tint', 40000])
const strong: UsualLook = { fill: themed('accent1'), line: themed('lt1'), text: themed('lt1') }
const quiet: UsualLook = { fill: pale, line: pale, text: themed('dk1') }
const arrow: UsualLook = { ...quiet, fill: themed('accent1', ['a:tint', 60000]) }

/** Names of shapes that aren't the main ones of their diagram. */
const quietLabel = /follow|acc|bg|rev|callout/i
const arrowLabel = /Trans/

/** The colours and effects of a diagram's shapes, by the names that its layout has for them. */
export class DiagramStyle {
  readonly #colors: ReadonlyMap<string, XmlElement>
  readonly #effects: ReadonlyMap<string, XmlElement>

  readonly #source: ColorSource

  constructor(
    colors: XmlElement | undefined,
    effects: XmlElement | undefined,
    source: ColorSource,
  ) {
    this.#source = source
    this.#colors = byName(colors)
    this.#effects = byName(effects)
  }

  /** A shape's `style` element; `at` counts shapes with that name, of which there are `count`. */
  styleOf(label: string, at: number, count: number): XmlElement {
    const usual = arrowLabel.test(label) ? arrow : quietLabel.test(label) ? quiet : strong
    const colors = this.#colors.get(label)
    const effects = childElement(this.#effects.get(label), 'dgm:style')
    const pick = (list: string) => this.#pickColor(childElement(colors, list), at, count)
    const reference = (name: string, usualIndex: string, color: XmlElement | undefined) => {
      const own = childElement(effects, name)
      const idx = own?.attributes.idx ?? usualIndex
      return makeElement(name, { idx }, [color])
    }
    const font = childElement(effects, 'a:fontRef')
    const ownText = pick('dgm:txFillClrLst') ?? (font && elements(font)[0])
    return makeElement('dsp:style', {}, [
      reference('a:lnRef', '1', pick('dgm:linClrLst') ?? usual.line),
      reference('a:fillRef', '1', pick('dgm:fillClrLst') ?? usual.fill),
      reference('a:effectRef', '0', pick('dgm:effectClrLst')),
      reference('a:fontRef', 'minor', ownText ?? usual.text),
    ])
  }

  /** The colour of words in shapes with this name, where the diagram says it. */
  textColorOf(label: string): XmlElement | undefined {
    return this.#pickColor(childElement(this.#colors.get(label), 'dgm:txFillClrLst'), 0, 1)
  }

  /** Shapes take the colours in turn, or go from the first to the last. */
  #pickColor(list: XmlElement | undefined, at: number, count: number): XmlElement | undefined {
    const colors = list ? elements(list) : []
    if (colors.length < 2 || !list) return colors[0]
    if (list.attributes.meth === 'repeat') return colors[at % colors.length]
    const place = (at / Math.max(1, count - 1)) * (colors.length - 1)
    const first = Math.min(Math.floor(place), colors.length - 2)
    const [from, to] = [first, first + 1].map(one =>
      readColor(makeElement('a:solidFill', {}, [colors[one]]), this.#source),
    )
    return from && to ? colorBetween(from, to, place - first) : colors[first]
  }
}

/** Goes through the hues between both colours: a mixture would be grey halfway. */
function colorBetween(from: PaintColor, to: PaintColor, share: number): XmlElement {
  const between = (start: number, end: number) => start + (end - start) * share
  const [hue, saturation, luminance] = toHsl(parseHex(from.color))
  const [lastHue, lastSaturation, lastLuminance] = toHsl(parseHex(to.color))
  const rgb = fromHsl([
    between(hue, lastHue),
    between(saturation, lastSaturation),
    between(luminance, lastLuminance),
  ])
  return makeColor(toHex(rgb).slice(1), between(from.opacity, to.opacity))
}

const byName = (part: XmlElement | undefined): ReadonlyMap<string, XmlElement> =>
  new Map(childrenNamed(part, 'dgm:styleLbl').map(style => [style.attributes.name ?? '', style]))
