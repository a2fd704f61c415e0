import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { DomParseContext } from './dom-parse-context.ts'

/** Watches one parse and may rework its result. Made anew for every parse. */
export interface CustomParser {
  init?(context: DomParseContext, $pos: ResolvedPos | null, options: object): void
  /** before an element is parsed */
  add?(element: Element, context: DomParseContext): void
  /** after it */
  remove?(element: Element, context: DomParseContext): void
  /** gives the node to use; the parsed content starts at `sliceFrom` */
  finish?(node: Node, sliceFrom: number, context: DomParseContext): Node
  /** a value to report beside the content */
  finishCustom?(context: DomParseContext): unknown
}

/** One record for a whole parse, handed to every type. Types may read keys of their own from it. */
export interface ParseOptions extends ParseContext {
  /** beside those of the schema or in their place; null switches one off */
  readonly parsers?: Readonly<Record<string, CustomParser | null>>
  /** what `init` of each custom parser gets, by the parser's name */
  readonly parserOptions?: Readonly<Record<string, object>>
  /** a line break starts a new text block */
  readonly breakTextblockWithBr?: boolean
  /** what the content inherits */
  readonly marks?: MarkSet
  readonly blockMarks?: MarkSet
  readonly preserveWhitespace?: boolean
  /** how many of the first elements merge into what is around them */
  readonly openLeft?: number
  /** the content comes from an element that is being edited */
  readonly editableContent?: boolean
  /**
   * indexes of the first child to parse and of the one to stop before; the empty paragraphs that tables get before and after
   * them count, too (`SchemaMatchSpec.blockSelector`)
   */
  readonly start?: number
  readonly end?: number
  /** What the content is read for, which types may ask; "clipboard" when left out. */
  readonly target?: string
  /** the running parse, under both names */
  readonly parser?: DomParseContext
  readonly state?: DomParseContext
}
