import type { ChartBorderJson, ChartGroundJson } from '../chart-json.ts'
import type { ChartGradient } from '../gradient.ts'
import { ChartConfigItem } from './config-item.ts'

/** An item with a line around it, where the chart asks for one. */
export class FramedConfig<
  Json extends Partial<ChartBorderJson> = ChartBorderJson,
> extends ChartConfigItem<Json> {
  static override readonly configList: readonly string[] = ['borderColor', 'borderWidth']

  readonly getBorderColor = this.getter<string | null>('borderColor', null)
  /** px */
  readonly getBorderWidth = this.getter<number | null>('borderWidth', null)
}

/** A part of the chart with a colour of its own behind it. */
export class GroundConfig<
  Json extends ChartGroundJson = ChartGroundJson,
> extends FramedConfig<Json> {
  static override readonly configList = [
    ...FramedConfig.configList,
    'backgroundColor',
    'backgroundGradient',
  ]

  readonly getBackgroundColor = this.getter<string | null>('backgroundColor', null)
  /** instead of the colour */
  readonly getBackgroundGradient = this.getter<ChartGradient | null>('backgroundGradient', null)
}
