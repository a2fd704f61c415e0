import { isDefined } from '../values.ts'
import { finite, flag, plain } from './config-keys.ts'
import { part } from './config-parts.ts'
import { defineConfigItem } from './define-config-item.ts'
import type { LabelConfig } from './label.ts'
import type { TitleConfig } from './title.ts'
import { DEFAULT, ORIENTATION, type Orientation } from './vocabulary.ts'

export class AxisConfig extends defineConfigItem('axis', {
  parts: {
    title: part<TitleConfig>('title', 'axisTitle'),
    label: part<LabelConfig>('label'),
    scaling: part<ScalingConfig>('scaling'),
    majorGridLines: part<MajorGridLinesConfig>('majorGridLines'),
  },
  keys: { tickNumber: finite(5), treatAsText: flag(false) },
}) {}

export class ScalingConfig extends defineConfigItem('scaling', {
  keys: {
    min: finite(null),
    max: finite(null),
    orientation: plain<Orientation>(DEFAULT.ORIENTATION),
    logBase: finite(null),
  },
}) {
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

export class MajorGridLinesConfig extends defineConfigItem('majorGridLines', {
  keys: { hidden: flag(false), color: plain('#CCCCCC') },
}) {}
