import type { Box } from '../figure.ts'
import type { DiagramText } from './diagram-text.ts'
import type { DiagramPlan, DiagramPoint } from './read-diagram.ts'

export type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>
export type Room = Pick<Box, 'width' | 'height'>

/** A shape of a diagram, in px of its frame. */
export interface PlacedShape {
  readonly place: Place
  /** as office files name its outline */
  readonly preset: string
  readonly adjust?: Readonly<Record<string, number>>
  /** clockwise */
  readonly deg?: number
  readonly isMirrored?: boolean
  /** the name of its colours and effects in the diagram's style */
  readonly label: string
  /** The shape is only a text that lies on other shapes, without fill or line. */
  readonly isBare?: boolean
  /** the text whose author may have chosen another look for this shape (its `style` and `properties`) */
  readonly point?: DiagramPoint
  readonly text?: DiagramText
  /** pt */
  readonly size?: number
}

/** Places the shapes of one kind of layout. */
export type Arrange = (plan: DiagramPlan, room: Room) => PlacedShape[]

/** What the diagram's style calls lines from a text to those below it, and arrows from a text to the next */
export const lineLabel = 'parChTrans1D2'
export const arrowLabel = 'sibTrans2D1'

/** A box with corners as round as office programs draw them in diagrams. */
export const roundBox = { preset: 'roundRect', adjust: { adj: 10000 } } as const

/**
 * The label of the shape that shows the words of a point, which needn't be the first one: that may be an arrow beside
 * them. Shapes labelled "revTx" have no fill, so another shape's label stands in.
 */
export function headLabel({ shapes }: DiagramPoint, usual = 'node1'): string {
  const head = shapes.find(({ label, isHead }) => isHead && label !== 'revTx')
  return (head ?? shapes.find(({ label }) => !isForPicture(label)))?.label ?? usual
}

/** Whether the shape is a place for a picture. Its colours are no good for words. */
const isForPicture = (label: string) => label.endsWith('ImgPlace1')

/** The label of the sheet that lists what is below a heading. */
export const sheetLabel = ({ shapes }: DiagramPoint, usual: string) =>
  (shapes.length > 1 && shapes.at(-1)?.label) || usual

/** The place with the same middle, wider and higher by these factors. */
export function scaled({ left, top, width, height }: Place, across: number, down: number): Place {
  return {
    left: left + (width * (1 - across)) / 2,
    top: top + (height * (1 - down)) / 2,
    width: width * across,
    height: height * down,
  }
}
