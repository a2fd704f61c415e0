import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import { shadowCorner } from './box-shadow.ts'
import { isPicture, type Line, type Outline, type ShapeFigure } from './figure.ts'
import { measureOutline } from './measure-outline.ts'

/** What a browser paints at once: a slide, a page, a screen full of cells; in px. */
export interface PaintedArea {
  readonly width: number
  readonly height: number
}

type Boxed = Pick<ShapeFigure, 'box' | 'line'>

declare const affordable: unique symbol

/**
 * What a budget has let through. All that makes drawings of figures takes no others, so nothing that is drawn from a
 * file can do without a budget.
 */
export type Affordable<Figure> = Figure & { readonly [affordable]: true }
export type AffordableFigure = Affordable<ShapeFigure>

/** Each takes a browser some milliseconds, whenever it comes into view. */
const mostShadows = 300

/** How many times the area may be covered, in all */
export interface CoverLimits {
  /** by shadows: each time takes a browser 0.1 s where it has to find the outline by itself */
  readonly shaded: number
  /** by gradients and patterns: a browser keeps a picture of each, in every size that it was looked at */
  readonly blended: number
  /** by figures of any look; what people draw covers a slide some four times */
  readonly covered: number
}
export const usualLimits: CoverLimits = { shaded: 5, blended: 6, covered: 40 }

/** Gradients and patterns of any size: a browser takes milliseconds to load each, and paints all anew for it. */
const mostBlends = 500

/** Those of boxes, which browsers blur without looking for an outline, take them at least so much of that, */
const leastOfBoxShadow = 0.1
/** and all of it where they fade over so many px. */
const widestBlurOfBox = 100
/** px. Browsers paint an area in tiles of about that height, and blur each with all that reaches into it. */
const tileHeight = 256
/** The figure, the mask that fades and what is seen through it take a browser as long as so many shadows. */
const paintingsOfSoftEdge = 3

/** How many times pictures may cover the area, which a browser has to scale. */
const mostPictured = 60
/** A chart is a canvas of its own: it takes memory, and browsers lay all of them together with every frame. */
const coversOfChart = 2

/**
 * How far all outlines may lead up and down, in px: a browser stands still while it paints more.
 * Detailed maps have tens of thousands of lines, but short ones.
 */
const mostClimb = 1_000_000
/**
 * How often two lines of a filled shape may be met by the same row of points, in all: a browser puts those of each row
 * in order. Few lines of a map are; of an outline that crosses itself hundreds of times, all.
 */
const mostMeetings = 300_000_000

/** Each dash takes a browser 20 microseconds, in lines that turn, */
const mostDashes = 25_000
/** and so many times as much with round ends. */
const roundDash = 5

/** In text boxes that are laid out in one go. A page full of text has some five thousand. */
const mostLettersAtOnce = 200_000
/** In all text boxes of a page */
const mostLetters = 3 * mostLettersAtOnce

/**
 * Fonts and sizes of texts. A browser takes some 5 ms to find and measure each, before it goes on. Pages have up to
 * twenty, and clouds of words some hundred, often in one box.
 */
const mostLooksAtOnce = 150
/** In all text boxes of a page */
const mostLooks = 2 * mostLooksAtOnce

/** A chart takes a browser as long as so many letters. */
export const lettersOfChart = 1000

/** of each limit; what texts hold on many pages together is seldom more */
const hardlyAny = 0.1

const emptyOutline: Outline = { type: customGeometryType, definition: { pathList: [] } }

/**
 * What a browser can paint without keeping people waiting. It paints all of a slide or page anew when any
 * part of it changes, and answers to nobody until that is done.
 */
export class PaintBudget {
  readonly #area: PaintedArea
  readonly #most: CoverLimits
  #copies = 1
  #shadows = 0
  /** in areas, as the next one */
  #shaded = 0
  #blended = 0
  #blends = 0
  #covered = 0
  #pictured = 0
  #climb = 0
  #meetings = 0
  #dashes = 0
  #letters = 0
  #lettersAtOnce = 0
  #refusals = 0
  readonly #looks = new Set<string>()
  #looksAtOnce = 0
  readonly #mostLetters: number

  /** @param letters how many there may be in all */
  constructor(area: PaintedArea, most: CoverLimits = usualLimits, letters = mostLetters) {
    this.#area = area
    this.#most = most
    this.#mostLetters = letters
  }

  /** What comes now has nothing to do with what came so far; `copies` of it are laid out at once. */
  startAnew(copies = 1): void {
    this.#copies = copies
    this.#letters = 0
    this.layOutAnew()
    this.paintAnew()
  }

  /** What comes now is laid out with what came so far, but painted apart from it. */
  paintAnew(): void {
    this.#shadows = 0
    this.#shaded = 0
    this.#blended = 0
    this.#blends = 0
    this.#covered = 0
    this.#pictured = 0
    this.#climb = 0
    this.#meetings = 0
    this.#dashes = 0
  }

  /** Whether all that has come takes hardly any of it. */
  protected get isFresh(): boolean {
    const shares = [
      this.#shadows / mostShadows,
      this.#shaded / this.#most.shaded,
      this.#blended / this.#most.blended,
      this.#blends / mostBlends,
      this.#covered / this.#most.covered,
      this.#pictured / mostPictured,
      this.#climb / mostClimb,
      this.#meetings / mostMeetings,
      this.#dashes / mostDashes,
      this.#letters / mostLetters,
    ]
    return shares.every(share => share < hardlyAny)
  }

  /** What comes now is on the same page, but laid out apart from what came so far. */
  layOutAnew(): void {
    this.#lettersAtOnce = 0
    this.#looksAtOnce = 0
  }

  /** The figure, without what would be too much. Its text stays. */
  reduce(figure: ShapeFigure): AffordableFigure {
    const sharp = this.#reduceSoftEdge(this.#reduceBlends(this.#reduceOutline(figure)))
    const plain = this.#reduceInnerShadow(sharp)
    const reduced = this.#reduceLetterShadow(this.#reduceReflection(this.#reduceShadow(plain)))
    return reduced as AffordableFigure
  }

  /**
   * What is more than a shape, such as a chart, and takes a browser as long as so many letters. Undefined where that
   * would be too much.
   */
  admit<Figure extends Boxed>(figure: Figure, letters: number): Affordable<Figure> | undefined {
    const covered = this.#covered + coversOfChart * this.#shareOfArea(figure, 0)
    if (covered > this.#most.covered || !this.addLetters(letters)) return undefined
    this.#covered = covered
    return figure as Affordable<Figure>
  }

  /** Those that came so far. */
  get letters(): number {
    return this.#letters
  }

  /** False for a font and size that would be one too many. Those that came before are known by then. */
  addLook(name: string): boolean {
    if (this.#looks.has(name)) return true
    if (this.#looks.size >= mostLooks || this.#looksAtOnce >= mostLooksAtOnce) return false
    this.#looks.add(name)
    this.#looksAtOnce++
    return true
  }

  /** How often letters were too many. */
  get refusals(): number {
    return this.#refusals
  }

  /** False for letters that would be too many with those before. */
  addLetters(count: number): boolean {
    if (!this.hasRoomFor(count)) {
      this.#refusals++
      return false
    }
    this.#letters += count * this.#copies
    this.#lettersAtOnce += count * this.#copies
    return true
  }

  hasRoomFor(letters: number): boolean {
    return letters <= this.#lettersLeft
  }

  /** Takes as many of the letters as there is room for, and says how many. */
  takeLetters(count: number): number {
    const taken = Math.min(count, this.#lettersLeft)
    this.addLetters(taken)
    return taken
  }

  get #lettersLeft(): number {
    const left = Math.min(
      this.#mostLetters - this.#letters,
      mostLettersAtOnce - this.#lettersAtOnce,
    )
    return left / this.#copies
  }

  #reduceOutline(figure: ShapeFigure): ShapeFigure {
    const { line, fill } = figure
    const measures = measureOutline(figure)
    const climb = this.#climb + measures.climb
    const rows = Math.max(Math.abs(figure.box.height), 1)
    const meetings = this.#meetings + (fill ? measures.climb ** 2 / rows : 0)
    const isPictured = fill !== undefined && isPicture(fill)
    const share = this.#shareOfArea(figure, 0)
    const covered = this.#covered + (isPictured ? 0 : share)
    const pictured = this.#pictured + (isPictured ? share : 0)
    const isTooDense = climb > mostClimb || meetings > mostMeetings
    if (isTooDense || covered > this.#most.covered || pictured > mostPictured) {
      return { ...figure, outline: emptyOutline, ...(isPictured && { fill: undefined }) }
    }
    this.#climb = climb
    this.#meetings = meetings
    this.#covered = covered
    this.#pictured = pictured
    if (!line?.dashes) return figure
    const dashes = this.#dashes + countDashes(line, measures.length)
    if (dashes > mostDashes) return { ...figure, line: { ...line, dashes: undefined } }
    this.#dashes = dashes
    return figure
  }

  #reduceBlends(figure: ShapeFigure): ShapeFigure {
    const { fill, line } = figure
    const isFillBlended = fill !== undefined && 'blend' in fill
    if (!isFillBlended && !line?.blend) return figure
    const blended = this.#blended + this.#shareOfArea(figure, 0)
    if (blended > this.#most.blended || this.#blends >= mostBlends) {
      // The plain colours are those that come nearest.
      return {
        ...figure,
        fill: isFillBlended ? { color: fill.color, opacity: fill.opacity } : fill,
        line: line && { ...line, blend: undefined },
      }
    }
    this.#blended = blended
    this.#blends++
    return figure
  }

  #reduceSoftEdge(figure: ShapeFigure): ShapeFigure {
    const { softEdge } = figure
    if (!softEdge) return figure
    const added =
      paintingsOfSoftEdge * this.#shareOfArea(figure, 0) * (1 + (2 * softEdge) / tileHeight)
    return this.#canBlur(added) ? figure : { ...figure, softEdge: undefined }
  }

  #reduceInnerShadow(figure: ShapeFigure): ShapeFigure {
    const { innerShadow } = figure
    if (!innerShadow) return figure
    const added = this.#shareOfArea(figure, 0) * (1 + innerShadow.blur / tileHeight)
    return this.#canBlur(added) ? figure : { ...figure, innerShadow: undefined }
  }

  #reduceShadow(figure: ShapeFigure): ShapeFigure {
    const { shadow } = figure
    if (!shadow) return figure
    // It reaches beyond each side by one and a half times what its edge fades over.
    const reach = 3 * shadow.blur
    const shaded = this.#shareOfArea(figure, reach) * (1 + reach / tileHeight)
    const shareOfBox = Math.max(leastOfBoxShadow, Math.min(shadow.blur / widestBlurOfBox, 1))
    const added = shadowCorner(figure) ? shareOfBox * shaded : shaded
    return this.#canBlur(added) ? figure : { ...figure, shadow: undefined }
  }

  /** It is drawn again, and faded. */
  #reduceReflection(figure: ShapeFigure): ShapeFigure {
    if (!figure.reflection || this.#canBlur(this.#shareOfArea(figure, 0))) return figure
    return { ...figure, reflection: undefined }
  }

  #reduceLetterShadow(figure: ShapeFigure): ShapeFigure {
    const { text } = figure
    if (!text?.shadow || this.#canBlur(this.#shareOfArea(figure, 0))) return figure
    return { ...figure, text: { ...text, shadow: undefined } }
  }

  #canBlur(share: number): boolean {
    if (this.#shadows >= mostShadows || this.#shaded + share > this.#most.shaded) return false
    this.#shadows++
    this.#shaded += share
    return true
  }

  /** Nothing is painted beyond the area. Groups can turn sizes negative. */
  #shareOfArea({ box, line }: Boxed, more: number): number {
    const wide = more + (line?.width ?? 0)
    const share = (side: 'width' | 'height') =>
      Math.min((Math.abs(box[side]) + wide) / this.#area[side], 1)
    return share('width') * share('height')
  }
}

function countDashes({ dashes = [], cap }: Line, length: number): number {
  const period = dashes.reduce((sum, dash) => sum + dash, 0)
  const count = period > 0 ? (length / period) * (dashes.length / 2) : 0
  return cap === 'round' ? count * roundDash : count
}
