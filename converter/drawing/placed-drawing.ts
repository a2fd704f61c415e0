import type { PageBudget } from '#common/painting/page-budget.ts'
import type { OfficePackage, Relationship } from '../container/office-package.ts'
import type { NodeJson } from '../document-json.ts'
import type { DrawnImages } from '../images/image-names.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { FigureText, Sides } from './figure.ts'
import type { Theme } from './theme.ts'

/** The page that a drawing stands on, in px */
export interface PageRoom {
  readonly width: number
  readonly height: number
  /** the margins at the left and above the text */
  readonly left: number
  readonly top: number
  /** of the room between the margins */
  readonly contentWidth: number
  readonly contentHeight: number
}

/** What a drawing needs to know of the document around it. */
export interface DrawingSurroundings {
  readonly package: OfficePackage
  /** the part that the drawing stands in, whose relationships it refers to */
  readonly relationships: ReadonlyMap<string, Relationship>
  readonly images: DrawnImages
  readonly theme: Theme
  readonly page: PageRoom
  /** of the page that the drawing stands on */
  readonly paint: PageBudget
  /** by id, those that older drawings of the file have named so far (`v:shapetype`) */
  readonly shapeTypes: Map<string, XmlElement>
  /** The drawing stands in a text box. */
  readonly isInBox?: boolean
  /** "#rrggbb" behind the line of text that the drawing stands in */
  readonly ground?: string
  /** Reads the paragraphs and tables of a text box (`w:txbxContent`), whose lines are `width` px wide. */
  readTextBox(content: XmlElement, width: number, look: TextLook): NodeJson[]
  /** Like `readTextBox`, for text that becomes a picture: letters inherit nothing there, so they have all marks. */
  readDrawnText(content: XmlElement, width: number, look: TextLook): NodeJson[]
}

/** What letters without a colour of their own take theirs from, and how much larger than written the text is. */
export type TextLook = Pick<FigureText, 'color' | 'ground' | 'scale'>

/** "margin" is the room between the page's margins; the others of that name are the margins themselves. */
export type HorizontalOrigin =
  'page' | 'margin' | 'leftMargin' | 'rightMargin' | 'column' | 'character'
export type VerticalOrigin = 'page' | 'margin' | 'topMargin' | 'bottomMargin' | 'paragraph' | 'line'

/**
 * Where a drawing stands on the page, and how text keeps out of its way. `offset` is px; `align` wins over it.
 * `inset` is px between the right or lower edge and what is aligned there.
 */
export interface DrawingAnchor {
  readonly horizontal: {
    readonly from: HorizontalOrigin
    readonly offset: number
    readonly align?: 'left' | 'center' | 'right'
    readonly inset?: number
  }
  readonly vertical: {
    readonly from: VerticalOrigin
    readonly offset: number
    readonly align?: 'top' | 'center' | 'bottom'
    readonly inset?: number
  }
  /** Text runs over or under the drawing instead of keeping out of its way. */
  readonly overlapsText: boolean
  /** Text stands at its sides, too, not only above and below. */
  readonly flowsBeside: boolean
  /** the only side with text, if not both; "roomy" is the largest one, unless it is too narrow for some words */
  readonly textSide?: 'left' | 'right' | 'largest' | 'roomy'
  readonly behindText: boolean
  /** The drawing moves to the next page where it would reach below the text. Others may stand in the margin. */
  readonly staysInText?: boolean
  /** The drawing stays at its place even where another one is. Others make room for each other. */
  readonly mayOverlap?: boolean
  /** Drawings with higher numbers lie in front of the others. */
  readonly order: number
  /** px kept free around the drawing */
  readonly distance: Sides
}

/** One drawing of the document. Without an anchor it stands in the line like a letter. */
export interface PlacedDrawing {
  /**
   * Where the drawing's own box doesn't start at the corner of its frame, its config's `left` and `top`
   * say where it does: add them to the anchor's place.
   */
  readonly node: NodeJson
  /**
   * What is drawn over `node`, such as the other members of a group. In a line they follow it at once:
   * they take no room and stand in its frame. On a page each of them is placed like `node`.
   */
  readonly overlays?: readonly NodeJson[]
  /** px, with rotation taken into account: the frame that the anchor places */
  readonly width: number
  readonly height: number
  readonly anchor?: DrawingAnchor
  /** the address that a click on it opens */
  readonly link?: string
}

/** A drawing that doesn't stand in the line. */
export interface AnchoredDrawing extends PlacedDrawing {
  readonly anchor: DrawingAnchor
}

/** Back to front. */
export function nodesOf({ node, overlays = [] }: PlacedDrawing): NodeJson[] {
  return [node, ...overlays]
}

/**
 * px of the line that each overlay takes: as good as nothing, yet more than the 64ths of a pixel that browsers round
 * to
 */
export const overlayWidth = 0.125

/** px of the line that the first of several shapes or pictures takes in a frame of that width. As much as for one more overlay stays free. */
export const widthBeforeOverlays = (width: number, overlayCount: number): number =>
  Math.max(overlayWidth, width - (overlayCount + 1) * overlayWidth)
