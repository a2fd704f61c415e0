import { isDefined } from '../values.ts'
import { ChartConfigItem } from './config-item.ts'
import type { LabelConfig } from './label.ts'
import type { TitleConfig } from './title.ts'
import { DEFAULT, ORIENTATION, type Orientation } from './vocabulary.ts'

export class AxisConfig extends ChartConfigItem {
  static override readonly configName = 'axis'
  static override readonly configList = [
    'tickNumber',
    'treatAsText',
    'lineColor',
    'tickMark',
    'crosses',
    'labelPlace',
  ]
  static override readonly subConfigList = ['title', 'label', 'scaling', 'majorGridLines']

  readonly getTickNumber = this.getter('tickNumber', 5)
  readonly setTickNumber = this.numberSetter('tickNumber')
  readonly getTreatAsText = this.getter('treatAsText', false)
  readonly setTreatAsText = this.flagSetter('treatAsText')

  /** Without one the axis has no line. */
  readonly getLineColor = this.getter<string | null>('lineColor', null)
  readonly setLineColor = this.setter<string>('lineColor')
  /** on which side of the line its marks are, the inner or the outer one */
  readonly getTickMark = this.getter<'in' | 'out' | null>('tickMark', null)
  readonly setTickMark = this.setter<'in' | 'out'>('tickMark')
  /** where the axis crosses the other one: at an end, or at a value */
  readonly getCrosses = this.getter<'min' | 'max' | number | null>('crosses', null)
  readonly setCrosses = this.setter<'min' | 'max' | number>('crosses')
  /** the end of the other axis at which the labels stand, when it isn't where the axes cross */
  readonly getLabelPlace = this.getter<'low' | 'high' | null>('labelPlace', null)
  readonly setLabelPlace = this.setter<'low' | 'high'>('labelPlace')

  readonly getTitle = this.itemGetter<TitleConfig>('title')
  readonly ensureTitle = this.itemMaker<TitleConfig>('title', 'title', 'axisTitle')
  readonly getLabel = this.itemGetter<LabelConfig>('label')
  readonly ensureLabel = this.itemMaker<LabelConfig>('label')
  readonly getScaling = this.itemGetter<ScalingConfig>('scaling')
  readonly ensureScaling = this.itemMaker<ScalingConfig>('scaling')
  readonly getMajorGridLines = this.itemGetter<MajorGridLinesConfig>('majorGridLines')
  readonly ensureMajorGridLines = this.itemMaker<MajorGridLinesConfig>('majorGridLines')
}

export class ScalingConfig extends ChartConfigItem {
  static override readonly configName = 'scaling'
  static override readonly configList = ['min', 'max', 'orientation', 'logBase']

  readonly getMin = this.getter<number | null>('min', null)
  readonly setMin = this.numberSetter('min')
  readonly getMax = this.getter<number | null>('max', null)
  readonly setMax = this.numberSetter('max')
  readonly getOrientation = this.getter<Orientation>('orientation', DEFAULT.ORIENTATION)
  readonly setOrientation = this.setter<Orientation>('orientation')
  readonly getLogBase = this.getter<number | null>('logBase', null)
  readonly setLogBase = this.numberSetter('logBase')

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

export class MajorGridLinesConfig extends ChartConfigItem {
  static override readonly configName = 'majorGridLines'
  static override readonly configList = ['hidden', 'color']

  readonly getHidden = this.getter('hidden', false)
  readonly setHidden = this.flagSetter('hidden')
  readonly getColor = this.getter('color', '#CCCCCC')
  readonly setColor = this.setter<string>('color')
}
