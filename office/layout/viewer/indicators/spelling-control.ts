import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { Indicator, IndicatorType } from './indicator.ts'
import { IndicatorControl, IndicatorControlType } from './indicator-control.ts'
import { spellingPatternId } from './overlay-indicators.ts'

/** Draws nothing by itself: the waves under misspelt words are made on request. */
export class SpellingIndicatorControl extends IndicatorControl {
  readonly controlType = IndicatorControlType.SPELLING

  constructor(view: EditorView, control: EditorPlugin) {
    super(view, control)
    const region = view.getPlugin('hidden_region')
    const className = `${control.pluginClassPrefix}spelling-style-svg`
    // Every mark refers to this one pattern, which has to be somewhere in the page.
    region?.add('indicator_spelling', () => renderPattern(className))
  }

  override initIndicator(): Indicator {
    return Indicator.create(IndicatorType.SPELLING_OVERLAY)
  }

  /** Every control has it; here there is nothing to draw later. */
  trigger(): void {}
}

function renderPattern(className: string): Element {
  const wave = {
    d: 'M 0 0 L 2 2 L 4 0',
    fill: 'none',
    'stroke-width': 1,
    'stroke-linecap': 'square',
    'stroke-linejoin': 'round',
  }
  const pattern = {
    id: spellingPatternId,
    width: 4,
    height: 3,
    patternUnits: 'userSpaceOnUse',
  }
  return renderDomSpec([
    'svg',
    { class: className },
    [
      'defs',
      [
        'pattern',
        pattern,
        ['path', { ...wave, stroke: 'rgba(255, 255, 255, 0.8)' }],
        ['path', { ...wave, stroke: '#EE0000', transform: 'translate(0 1)' }],
      ],
    ],
  ]) as Element
}
