import type { Size } from '../size.ts'

/*
 * Notes of which a file says what they are, but has no drawing. All is written as the operators that a drawing
 * consists of. The PDF library calls what is exported here (see `tools/pdf-form-changes.mjs`).
 */

/** The viewer has a picture for each. */
const noteSigns = /^(?:check|comment|help|insert|key|newparagraph|note|paragraph)$/i

/** Programs have names of their own, too. */
export const noteSign = (name: string | undefined): string =>
  name && noteSigns.test(name) ? name : 'Note'

/** Names are written as "NotForPublicRelease", some with "SB" or "SH" before them. */
const toStampText = (name: string): string =>
  name
    .replace(/^S[BH](?=[A-Z])/, '')
    .replace(/\B[A-Z]/g, ' $&')
    .toUpperCase()

interface TextStream {
  readonly dict: { get(name: string): unknown; set(name: string, value: unknown): void }
  getString(): string
}

/** What the library writes texts with. */
interface TextTools {
  readonly font: {
    _createContext(): OffscreenCanvasRenderingContext2D
    createAppearance(
      text: string,
      box: readonly number[],
      rotation: number,
      size: number,
      color: ArrayLike<number>,
    ): TextStream
  }
  readonly createStream: (content: string) => { dict: unknown }
  /** Sets the colour of lines. */
  readonly writeColor: (color: ArrayLike<number>) => string
}

const red = [200, 0, 0]

/** of the stamp's height and width: what its text takes at most */
const textShare = { height: 0.6, width: 0.85 }
/** of the text's size: the height of a line as the library writes it, and where in it the middle of capitals is */
const lineHeight = 1.35
const middleOfCapitals = 0.7
/** of the stamp's height */
const frameWidth = 1 / 20

/** Its name in a frame. */
export function drawStamp(
  name: string | undefined,
  { width, height }: Size,
  color: ArrayLike<number> | null,
  { font, createStream, writeColor }: TextTools,
): unknown {
  const text = toStampText(name ?? 'Draft')
  // The library measures with letters of 1000 px.
  const textWidth = font._createContext().measureText(text).width / 1000
  const size = Math.min(height * textShare.height, (width * textShare.width) / textWidth)
  const ink = color ?? red
  const written = font.createAppearance(text, [0, 0, width, size * lineHeight], 0, size, ink)
  const line = height * frameWidth
  const stream = createStream(
    `q ${writeColor(ink)} ${line} w ${line} ${line} ${width - 2 * line} ${height - 2 * line} re S Q
q 1 0 0 1 ${(width - textWidth * size) / 2} ${height / 2 - size * middleOfCapitals} cm ${written.getString()} Q`,
  )
  written.dict.set('BBox', [0, 0, width, height])
  stream.dict = written.dict
  return stream
}

interface TextBox {
  /** What it has between its edges and those of the note: left, bottom, right, top. */
  readonly margins: readonly number[] | undefined
  /** Sets the colour of the ground, if there is one. */
  readonly ground: string | false | null
  /** Sets the colour of the frame. */
  readonly ink: string
  readonly lineWidth: number
  /** Whether the text can be seen through. The library then calls its opacity "R0". */
  readonly isSheer: boolean
  readonly createStream: TextTools['createStream']
}

/** between a text and its frame, in page units */
const innerGap = 2

/** Puts a ground and a frame behind a text that the library has written. */
export function frameText(
  text: TextStream,
  { margins, ground, ink, lineWidth, isSheer, createStream }: TextBox,
): unknown {
  const [, , width, height] = text.dict.get('BBox') as [0, 0, number, number]
  const [left = 0, bottom = 0, right = 0, top = 0] = margins ?? []
  const boxInside = (gap: number) =>
    `${left + gap} ${bottom + gap} ${width - left - right - 2 * gap} ${height - bottom - top - 2 * gap} re`
  const gap = ground || lineWidth > 0 ? lineWidth + innerGap : 0
  const stream = createStream(
    `q ${isSheer ? '/R0 gs' : ''}
${ground ? `${ground} ${boxInside(0)} f` : ''}
${lineWidth > 0 ? `${ink} ${lineWidth} w ${boxInside(lineWidth / 2)} S` : ''} Q
q 1 0 0 1 ${left + gap} ${-top - gap} cm ${text.getString()} Q`,
  )
  stream.dict = text.dict
  return stream
}
