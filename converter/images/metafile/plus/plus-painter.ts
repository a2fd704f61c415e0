import { pxPerInch } from '#common/css-units.ts'
import { escapeXml } from '#common/markup/escape-xml.ts'
import { combined, identity, type Matrix, mapped, scaleOf } from '#common/matrix.ts'
import type { Point } from '#common/point.ts'
import { namedFamily } from '../../../fonts/named-family.ts'
import { isSymbolFont, symbolText } from '../../../fonts/symbol-fonts.ts'
import { cutOut } from '../bitmap.ts'
import { type Box, mmPerInch } from '../coordinates.ts'
import { rowOfLetters, standAlone } from '../letter-places.ts'
import { everywhere, exact, Outline, short, writeMatrix } from '../outline.ts'
import type { FinishedDrawing, SvgDrawing } from '../svg-drawing.ts'
import type { PlusBrush } from './plus-brush.ts'
import type { PlusImage } from './plus-image.ts'
import { Inks } from './plus-ink.ts'
import { type PlusPen, strokeOf } from './plus-pen.ts'
import { type Meeting, meetClip, type PlusRegion } from './plus-region.ts'
import { type PlusFont, type PlusTextFormat, placeLines } from './plus-text.ts'

/** What the commands go by. Drawings save it and go back to it. */
interface PlusState {
  /** What is around the container that is drawn: nothing in it undoes this. */
  readonly outside: { readonly units: Matrix; readonly clip: string | undefined }
  /** from the drawing's own units to those of the page */
  readonly world: Matrix
  readonly page: { readonly unit: number; readonly scale: number }
  /** reference to the area that may be painted on */
  readonly clip: string | undefined
}

/** Draws in an outline, which is on the device, from points in the drawing's own units. */
export type Trace = (outline: Outline, units: Matrix) => void

/** Draws a metafile that the drawing brings along. */
export type DrawMetafile = (bytes: Uint8Array, drawing: SvgDrawing) => FinishedDrawing | undefined

/** How many units an inch has, by the number that pages, pens and fonts name them by: points, inches, 1/300 inches and mm. All others are px. */
const unitsInInch = new Map([
  [3, 72],
  [4, 1],
  [5, 300],
  [6, mmPerInch],
])

/** Where a drawing names no units for its pages */
const pageInPixels = { unit: 1, scale: 1 }

/** Carries out the commands of the newer kind. */
export class PlusPainter {
  readonly #drawing: SvgDrawing
  readonly #drawMetafile: DrawMetafile
  readonly #inks: Inks
  /** px in an inch */
  #resolution = pxPerInch
  readonly #saved = new Map<number, PlusState>()
  #state: PlusState = {
    outside: { units: identity, clip: undefined },
    world: identity,
    page: pageInPixels,
    clip: undefined,
  }
  /** from the drawing's own units to px of the device, as `#state` has it */
  #units = identity

  constructor(drawing: SvgDrawing, drawMetafile: DrawMetafile) {
    this.#drawing = drawing
    this.#drawMetafile = drawMetafile
    this.#inks = new Inks(drawing)
  }

  /** How many pixels the drawing takes for an inch. */
  setResolution(resolution: number): void {
    if (resolution > 0) this.#resolution = resolution
  }

  save(place: number): void {
    this.#saved.set(place, this.#state)
  }

  restore(place: number): void {
    const state = this.#saved.get(place)
    if (state) this.#set(state)
  }

  /** Goes on until the state of that place is restored. */
  beginContainer(place: number, change: Matrix): void {
    this.save(place)
    const outside = { units: combined(this.#units, change), clip: this.#state.clip }
    this.#set({ outside, world: identity, page: pageInPixels })
  }

  /** `isLast` has the change come after what the units went through before. */
  changeWorld(change: Matrix, isLast: boolean): void {
    const { world } = this.#state
    this.#set({ world: isLast ? combined(change, world) : combined(world, change) })
  }

  setWorld(world: Matrix): void {
    this.#set({ world })
  }

  setPage(unit: number, scale: number): void {
    this.#set({ page: { unit, scale } })
  }

  /**
   * SVG can't cut a clip out of another area. So "only" does the same as "replace", and "one" the same as "either": both are
   * rare, and show too much rather than too little.
   */
  clip(meeting: Meeting, region: PlusRegion): void {
    const { clip, outside } = this.#state
    // The other ways may show what the present clip hides, but nothing outside the container.
    const isWithinClip = meeting === 'both' || meeting === 'without'
    const around = isWithinClip ? clip : outside.clip
    const met = meetClip(this.#drawing, around, meeting, region, this.#units)
    const isJoined = meeting === 'either' || meeting === 'one'
    if (!isJoined) this.#set({ clip: met })
    else if (clip && met) this.#set({ clip: this.#drawing.joinClips(clip, met) })
  }

  endClip(): void {
    this.#set({ clip: this.#state.outside.clip })
  }

  #set(change: Partial<PlusState>): void {
    this.#state = { ...this.#state, ...change }
    const { outside, world, page } = this.#state
    const scale = this.#lengthOf(page.unit) * page.scale
    this.#units = combined(combined(outside.units, [scale, 0, 0, scale, 0, 0]), world)
  }

  /** px */
  #lengthOf(unit: number): number {
    const inInch = unitsInInch.get(unit)
    return inInch ? this.#resolution / inInch : 1
  }

  /** Of pens and fonts, in the drawing's own units; 0 stands for these. */
  #ownLengthOf(unit: number): number {
    return unit === 0 ? 1 : this.#lengthOf(unit) / this.#lengthOf(this.#state.page.unit)
  }

  fill(trace: Trace, brush: PlusBrush): void {
    if ('color' in brush && brush.opacity === 0) return
    const outline = new Outline()
    trace(outline, this.#units)
    this.#fillPath(outline.text, brush, 'evenodd')
  }

  fillRegion(region: PlusRegion, brush: PlusBrush): void {
    const { clip } = this.#state
    this.clip('both', region)
    try {
      this.#fillPath(everywhere, brush, 'nonzero')
    } finally {
      // Also where the brush is a damaged picture: the records behind this one are drawn all the same.
      this.#set({ clip })
    }
  }

  clear(brush: PlusBrush): void {
    this.#fillPath(everywhere, brush, 'nonzero')
  }

  stroke(trace: Trace, pen: PlusPen): void {
    const outline = new Outline()
    trace(outline, this.#units)
    if (outline.text === '') return
    const length = this.#ownLengthOf(pen.unit) * scaleOf(this.#units)
    const stroke = strokeOf(pen, length, this.#inks.inkOf(pen.brush, this.#units), this.#drawing)
    this.#add(`<path d="${outline.text}" fill="none"${stroke}/>`)
  }

  #fillPath(path: string, brush: PlusBrush, rule: 'evenodd' | 'nonzero'): void {
    const { paint, opacity } = this.#inks.inkOf(brush, this.#units)
    if (path === '' || opacity === 0) return
    this.#add(`<path d="${path}" fill="${paint}"${clearness(opacity)} fill-rule="${rule}"/>`)
  }

  /** Three corners of where it lies: the upper left one, the one right of it and the one below. */
  picture(image: PlusImage, source: Box, corners: readonly Point[]): void {
    if ('file' in image) {
      this.#place(cutOut(this.#drawing.usePicture(image), source), source, corners)
      return
    }
    // In which units the part of a drawing is told depends on the program: all of it is shown.
    const shown = this.#drawing.useDrawing(image, inner =>
      this.#drawMetafile(image.metafile, inner),
    )
    if (shown) this.#place(shown, { left: 0, top: 0, right: 1, bottom: 1 }, corners)
  }

  /** `size` is that of `element`. */
  #place(element: string, size: Box, [corner, right, below]: readonly Point[]): void {
    if (!corner || !right || !below) return
    const [width, height] = [size.right - size.left, size.bottom - size.top]
    const place = combined(this.#units, [
      (right.x - corner.x) / width,
      (right.y - corner.y) / width,
      (below.x - corner.x) / height,
      (below.y - corner.y) / height,
      corner.x,
      corner.y,
    ])
    if (!Number.isFinite(width * height) || !place.every(Number.isFinite)) return
    this.#add(`<g transform="${writeMatrix(place)}">${element}</g>`)
  }

  /** In a box, whose lines may break. */
  text(text: string, box: Box, font: PlusFont, brush: PlusBrush, format: PlusTextFormat): void {
    const size = this.#letterSize(font)
    const { across, margin } = format
    const start = box.left + margin * size
    const places = [start, (box.left + box.right) / 2, box.right - margin * size] as const
    const x = places[across]
    const anchor = (['', ' text-anchor="middle"', ' text-anchor="end"'] as const)[across]
    for (const line of placeLines(text, box, { ...font, size }, format)) {
      this.#write(line.text, `x="${exact(x)}" y="${exact(line.y)}"${anchor}`, font, brush)
    }
  }

  /** Each letter has a place of its own, or only the first. `own` is a matrix for these places alone. */
  letters(
    text: string,
    places: readonly Point[],
    font: PlusFont,
    brush: PlusBrush,
    own: Matrix,
  ): void {
    const placed = places.map(place => mapped(own, place))
    const length = this.#lengthOfRow(text, placed, font)
    const told = length === undefined ? placed : placed.slice(0, 1)
    const x = told.map(place => exact(place.x)).join(' ')
    const y = told.map(place => exact(place.y)).join(' ')
    // The same width as in the file, although the font may be another one.
    const room = length ? ` textLength="${exact(length)}" lengthAdjust="spacingAndGlyphs"` : ''
    this.#write(text, `x="${x}" y="${y}"${room}`, font, brush)
  }

  /**
   * How long the row is of letters that follow each other as usual: they need no places of their own. 0 for a single one, of
   * which only the place is known, and undefined for letters that need their places.
   */
  #lengthOfRow(text: string, places: readonly Point[], font: PlusFont): number | undefined {
    const isLevel = places.every(({ y }) => y === places[0]!.y)
    if (places.length !== text.length || !isLevel || !standAlone(text)) return undefined
    const size = this.#letterSize(font)
    const advances = places.map(({ x }, at) => ((places[at + 1]?.x ?? x) - x) / size)
    const row = rowOfLetters(text, advances, 'sans-serif')
    return row.places ? undefined : row.length * size
  }

  #letterSize({ size, unit }: PlusFont): number {
    return size * this.#ownLengthOf(unit)
  }

  #write(text: string, place: string, font: PlusFont, brush: PlusBrush): void {
    const { paint, opacity } = this.#inks.inkOf(brush, identity)
    const hasSigns = isSymbolFont(font.family)
    const shown = hasSigns ? symbolText(font.family, text) : text
    if (shown.trim() === '' || opacity === 0) return
    const lines = [font.isUnderlined && 'underline', font.isStruckOut && 'line-through']
    const line = lines.filter(Boolean).join(' ')
    const look =
      (font.isBold ? ' font-weight="bold"' : '') +
      (font.isItalic ? ' font-style="italic"' : '') +
      (line && ` text-decoration="${line}"`)
    this.#add(
      `<text transform="${writeMatrix(this.#units)}" ${place} font-size="${exact(this.#letterSize(font))}"` +
        ` font-family="${hasSigns ? '' : namedFamily(font.family)}sans-serif" fill="${paint}"${clearness(opacity)}${look} xml:space="preserve">${escapeXml(shown)}</text>`,
    )
  }

  #add(element: string): void {
    this.#drawing.add(element, this.#state.clip)
  }
}

const clearness = (opacity: number) => (opacity < 1 ? ` fill-opacity="${short(opacity)}"` : '')
