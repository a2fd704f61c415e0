import type { XmlElement } from '../../xml/xml-element.ts'
import type { Attributes } from './html-types.ts'

/** What an HTML element hands on to the text in it. Lengths are in 1/20 pt. */
export interface HtmlLook {
  /** by name, as a run has them */
  readonly run: ReadonlyMap<string, XmlElement>
  /** in half points */
  readonly size: number
  readonly link?: string
  readonly align?: string
  /** Its lines begin at the right. */
  readonly runsLeft: boolean
  /** Spaces and line ends count. */
  readonly isPreformatted: boolean
  readonly isHidden: boolean
  /** It is the number or bullet of an item, which word processors write out with the room behind it. */
  readonly isMarker: boolean
  /** Its rows stand at the top of each page. */
  readonly isTableHead: boolean
  /** between the side of the page or cell and the lines */
  readonly indent: number
  /** the same at the other side */
  readonly indentRight: number
  readonly firstLine: number
  /** Undefined where browsers decide. */
  readonly before: number | undefined
  readonly after: number | undefined
  /** `w:spacing` attributes */
  readonly line?: Attributes
  /** around and behind paragraphs */
  readonly borders?: readonly XmlElement[]
  readonly ground?: XmlElement
  readonly tabs?: XmlElement
  /** behind cells */
  readonly cellGround?: string
}

export const plainLook: HtmlLook = {
  run: new Map(),
  size: 24,
  runsLeft: false,
  isPreformatted: false,
  isHidden: false,
  isMarker: false,
  isTableHead: false,
  indent: 0,
  indentRight: 0,
  firstLine: 0,
  before: 0,
  after: 0,
}
