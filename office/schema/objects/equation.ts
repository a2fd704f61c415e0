import { countLetters } from '#common/text/measuring/count-letters.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { InlineObjectType, type ObjectSize } from '#office/model/schema/inline-types.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** Lengths are px; x and y count from the drawing's left and its baseline. */
export interface EquationAttrs {
  /** the equation in one line, as people type it */
  readonly text: string
  readonly width: number
  /** above the baseline */
  readonly height: number
  /** below it */
  readonly depth: number
  /** of an SVG path */
  readonly lines?: string
  readonly lineWidth: number
  readonly texts: readonly EquationText[]
}

interface EquationText {
  readonly text: string
  readonly x: number
  readonly y: number
  readonly size: number
  readonly marks?: MarkJsonSet
}

/** of a monospaced font, in terms of its size */
const letterWidth = 0.6
/** The largest size of the unseen text, as a share of the equation's height: its letters stay within that. */
const mostTextSize = 0.8

const lengthSpec = AttrSpec.create({ default: 0, normalizer: 'number' })
const textSpec = AttrSpec.create({ default: '' })

export const equationAttrs = {
  text: textSpec,
  width: lengthSpec,
  height: lengthSpec,
  depth: lengthSpec,
  lines: AttrSpec.optional,
  lineWidth: lengthSpec,
  texts: AttrSpec.create({
    array: AttrSpec.create({
      deep: {
        text: textSpec,
        x: lengthSpec,
        y: lengthSpec,
        size: lengthSpec,
        marks: AttrSpec.optional,
      },
    }),
  }),
} satisfies Readonly<Record<keyof EquationAttrs, AttrSpec>>

/** A part of an equation in which texts stand above each other, such as a fraction. */
export class EquationType extends InlineObjectType {
  static override getSelfPropertyName(): string {
    return 'Equation'
  }

  override get attrs(): AttrMap {
    return equationAttrs
  }

  override getAltText(node: Node): string {
    return attrsOf(node).text
  }

  override getObjectSize(node: Node): ObjectSize {
    const { width, height, depth } = attrsOf(node)
    return { width, height, depth }
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const { width, height, depth } = attrsOf(node)
    const ground = setToStyle(node.marks)['background-color']
    return addInlineStyle(super.renderAttrsDom(attrs, node, options), {
      width: `${width}px`,
      height: `${height + depth}px`,
      'vertical-align': `${-depth}px`,
      ...(ground && { 'background-color': ground }),
    })
  }

  /** People see a drawing. Over it lies an unseen text, which they select, search and hear. */
  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const { text, width, height, depth, lines, lineWidth, texts } = attrsOf(node)
    const name = 'orli-o-doc-pm-equation'
    const frame = {
      class: `${name}-drawing`,
      'aria-hidden': 'true',
      width: Math.max(width, 1),
      height: Math.max(height + depth, 1),
    }
    const path = { d: lines, fill: 'none', stroke: 'currentColor', 'stroke-width': lineWidth }
    // All letters of such a font have one width, so what is selected reaches from end to end.
    const room = width / Math.max(1, countLetters(text))
    const size = Math.min((height + depth) * mostTextSize, room / letterWidth)
    const inline_style = {
      font: `${size}px/${height + depth}px "Courier New", monospace`,
      'letter-spacing': `${room - size * letterWidth}px`,
    }
    return [
      'span',
      this.renderAttrs(null, node, options),
      [
        'svg',
        frame,
        [
          'g',
          { transform: `translate(0 ${height})` },
          lines ? ['path', path] : null,
          ...texts.map(one => this.#renderText(one)),
        ],
      ],
      ['span', { class: `${name}-text`, inline_style }, text],
    ]
  }

  #renderText({ text, x, y, size, marks }: EquationText): RenderSpec {
    const {
      color,
      'background-color': _ground,
      ...look
    } = setToStyle(this.schema.marksFromJSON(marks))
    const inline_style = { ...look, 'font-size': `${size}px`, fill: color ?? 'currentColor' }
    return ['text', { x, y, inline_style }, text]
  }

  override toCopyDOM(node: Node): RenderSpec {
    return ['span', attrsOf(node).text]
  }
}

function attrsOf(node: Node): EquationAttrs {
  return node.attrs as unknown as EquationAttrs
}
