import type { ChartAxisJson, ChartGridLinesJson, ChartScalingJson } from '../chart-json.ts'
import { isDefined } from '../values.ts'
import { ChartConfigItem, type ConfigSetter } from './config-item.ts'
import type { LabelConfig } from './label.ts'
import type { TitleConfig } from './title.ts'
import { DEFAULT, type LineDash, ORIENTATION, type Orientation } from './vocabulary.ts'

export class AxisConfig extends ChartConfigItem<ChartAxisJson> {
  static override readonly configName = 'axis'
  static override readonly configList = [
    'treatAsText',
    'facesNames',
    'crosses',
    'reachesEnds',
    'labelPlace',
    'lineColor',
    'tickMark',
    'tickNumber',
    'step',
    'named',
    'minorSteps',
    'minorMarks',
    'minorLineColor',
  ]
  static override readonly subConfigList = ['title', 'label', 'scaling', 'majorGridLines']

  readonly getTreatAsText = this.getter('treatAsText', false)
  readonly setTreatAsText = this.flagSetter('treatAsText')

  readonly getFacesNames = this.getter('facesNames', false)
  /** where the axis crosses the other one: at an end, or at a value */
  readonly getCrosses = this.getter<'min' | 'max' | number | null>('crosses', null)
  /** The first and the last category stand at the very ends, not half a place from them. */
  readonly getReachesEnds = this.getter('reachesEnds', false)
  /** the end of the other axis at which the labels stand, when it isn't where the axes cross */
  readonly getLabelPlace = this.getter<'low' | 'high' | null>('labelPlace', null)
  /** Without one the axis has no line. */
  readonly getLineColor = this.getter<string | null>('lineColor', null)
  /** on which side of the line its marks are, the inner or the outer one */
  readonly getTickMark = this.getter<'in' | 'out' | null>('tickMark', null)

  /** about how many steps there are */
  readonly getTickNumber = this.getter('tickNumber', 5)
  readonly setTickNumber = this.numberSetter('tickNumber')
  /** Between two labels: of numbers their distance, of categories how many there are. */
  readonly getStep = this.getter<number | null>('step', null)
  readonly setStep = this.numberSetter('step')
  /** The places of the categories whose names are written, where these aren't at equal distances. */
  readonly getNamed = this.getter<readonly unknown[] | null>('named', null)
  /** in how many parts minor marks and lines divide a step */
  readonly getMinorSteps = this.getter('minorSteps', 5)
  readonly getMinorMarks = this.getter('minorMarks', false)
  /** Without one there are no lines between those of the grid. */
  readonly getMinorLineColor = this.getter<string | null>('minorLineColor', null)

  readonly getTitle = this.itemGetter<TitleConfig>('title')
  readonly ensureTitle = this.itemMaker<TitleConfig>('title', 'title', 'axisTitle')
  readonly getLabel = this.itemGetter<LabelConfig>('label')
  readonly ensureLabel = this.itemMaker<LabelConfig>('label')
  readonly getScaling = this.itemGetter<ScalingConfig>('scaling')
  readonly ensureScaling = this.itemMaker<ScalingConfig>('scaling')
  readonly getMajorGridLines = this.itemGetter<MajorGridLinesConfig>('majorGridLines')
  readonly ensureMajorGridLines = this.itemMaker<MajorGridLinesConfig>('majorGridLines')
}

export class ScalingConfig extends ChartConfigItem<ChartScalingJson> {
  static override readonly configName = 'scaling'
  static override readonly configList = ['min', 'max', 'openEnds', 'orientation', 'logBase']

  readonly getMin = this.getter<number | null>('min', null)
  readonly setMin = this.#endSetter('min')
  readonly getMax = this.getter<number | null>('max', null)
  readonly setMax = this.#endSetter('max')
  /** The ends, "min" or "max", that follow the values: their numbers are worked out from these. */
  readonly getOpenEnds = this.getter<readonly unknown[]>('openEnds', [])
  readonly getOrientation = this.getter<Orientation>('orientation', DEFAULT.ORIENTATION)
  readonly setOrientation = this.setter<Orientation>('orientation')
  readonly getLogBase = this.getter<number | null>('logBase', null)
  readonly setLogBase = this.numberSetter('logBase')

  /** An end that somebody sets no longer follows the values. The other one goes on to, if it did. */
  #endSetter(end: 'min' | 'max'): ConfigSetter<number> {
    const store = this.numberSetter(end)
    return value => {
      const openEnds = this.getOpenEnds()
      const others = openEnds.filter(one => one !== end)
      if (others.length < openEnds.length) {
        this.setConfig('openEnds', others.length > 0 ? others : null)
      }
      return store(value)
    }
  }

  getRevert(): boolean {
    return this.getOrientation() === ORIENTATION.REVERSE
  }

  setRevert(reversed: boolean): boolean {
    return this.setOrientation(reversed ? ORIENTATION.REVERSE : ORIENTATION.SEQUENCE)
  }

  getLog(): boolean {
    return isDefined(this.getLogBase())
  }

  setLog(logarithmic: boolean): boolean {
    return this.setLogBase(logarithmic ? 10 : null)
  }
}

export class MajorGridLinesConfig extends ChartConfigItem<ChartGridLinesJson> {
  static override readonly configName = 'majorGridLines'
  static override readonly configList = ['hidden', 'color', 'type', 'width']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getColor = this.getter<string>('color', DEFAULT.GRID_COLOR)
  readonly setColor = this.setter<string>('color')
  /** Axes of categories have grid lines only where this is stored. */
  readonly getType = this.getter<LineDash | null>('type', null)
  readonly getWidth = this.getter('width', 1)
}
