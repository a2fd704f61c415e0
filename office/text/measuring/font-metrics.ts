import { type FontStyle, toCssFont } from '#common/fonts/css-font.ts'
import type { FontMetrics } from '#common/text/measuring/text-measures.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { KnownFonts } from './known-fonts.ts'
import { createMetricsFrame, setFont } from './measurement-frame.ts'
import { createRulerElements, type RulerElements } from './ruler-elements.ts'

/** What a page also tells of a font, beyond what breaking lines takes. */
export interface PageFontMetrics extends FontMetrics {
  /** of the font's content box */
  readonly textHeight: number
  readonly textBoundingBoxAscent: number
  readonly textBoundingBoxDescent: number
}

interface MeasuredLine {
  readonly line: HTMLDivElement
  readonly baseline: RulerElements
}

interface ScriptLine extends MeasuredLine {
  readonly script: RulerElements
}

/** How far their baselines lie above the usual one, in px. */
interface ScriptAscents {
  readonly superscript: number
  readonly subscript: number
}

/**
 * Three lines over each other in a frame of their own, each measured by itself. Those with a superscript or subscript
 * are laid out only for fonts that are asked for them.
 */
interface MetricsFrame {
  readonly iframe: HTMLIFrameElement
  readonly body: HTMLElement
  readonly base: MeasuredLine
  readonly superscript: ScriptLine
  readonly subscript: ScriptLine
}

const measures = new KnownFonts<MetricsFrame, PageFontMetrics>(createFrame)

/** Makes what fonts are measured in, which takes longer than measuring a few. */
export function prepareFontMetrics(): void {
  measures.ensureFrame()
}

/** How a font stands in a line, as the web view lays it out; measured once for each font. */
export function measureFontMetrics(style?: FontStyle | null): PageFontMetrics {
  return measures.get(toCssFont(style), measure)
}

function measure(font: string): PageFontMetrics {
  const { body, base } = measures.ensureFrame()
  setFont(body, font)

  const baseline = bottomOf(base.baseline)
  const height = measureHeight(base, baseline)
  const text = base.baseline.text.getBoundingClientRect()
  const textAscent = baseline - text.top
  let ascents: ScriptAscents | undefined
  const getAscents = () => {
    ascents ??= measureScripts(font)
    return ascents
  }
  return {
    height,
    lineBoundingBoxAscent: baseline,
    lineBoundingBoxDescent: height - baseline,
    textHeight: text.height,
    textBoundingBoxAscent: textAscent,
    textBoundingBoxDescent: text.height - textAscent,
    get superBaselineAscent() {
      return getAscents().superscript
    },
    get subBaselineAscent() {
      return getAscents().subscript
    },
  }
}

/** The image of the ruler stands on the baseline. A line that ends above that is measured without it. */
function measureHeight({ line, baseline: { image } }: MeasuredLine, baseline: number): number {
  const { height } = line.getBoundingClientRect()
  if (height > baseline) return height
  image.hidden = true
  const own = line.getBoundingClientRect().height
  image.hidden = false
  return own
}

function measureScripts(font: string): ScriptAscents {
  const { body, superscript, subscript } = measures.ensureFrame()
  setFont(body, font)
  return { superscript: measureAscent(superscript), subscript: measureAscent(subscript) }
}

function measureAscent({ line, baseline, script }: ScriptLine): number {
  line.hidden = false
  const ascent = bottomOf(baseline) - bottomOf(script)
  line.hidden = true
  return ascent
}

function bottomOf(ruler: RulerElements): number {
  return ruler.image.getBoundingClientRect().bottom
}

function createFrame(): MetricsFrame {
  const { iframe, inner } = createMetricsFrame()
  return {
    iframe,
    body: inner.body,
    base: createLine(inner),
    superscript: createScriptLine(inner, 'super'),
    subscript: createScriptLine(inner, 'sub'),
  }
}

function createLine(inner: Document): MeasuredLine {
  const line = inner.createElement('div')
  setInlineStyle(line, {
    position: 'absolute',
    left: '0',
    top: '0',
    margin: '0',
    padding: '0',
    wordWrap: 'normal',
    whiteSpace: 'nowrap',
  })
  const baseline = createRulerElements(inner)
  line.append(baseline.container)
  inner.body.append(line)
  return { line, baseline }
}

function createScriptLine(inner: Document, kind: 'super' | 'sub'): ScriptLine {
  const { line, baseline } = createLine(inner)
  const script = createRulerElements(inner)
  script.container.style.verticalAlign = kind
  line.append(script.container)
  line.hidden = true
  return { line, baseline, script }
}
