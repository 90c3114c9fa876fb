import type { BarSeriesOption, LineSeriesOption, PieSeriesOption, RadarSeriesOption } from 'echarts/charts'
import type { GridComponentOption, RadarComponentOption, TooltipComponentOption } from 'echarts/components'
import { type ComposeOption, type EChartsType, init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

/** What all charts need of the library. Only `ChartView` loads this file. */
use(SVGRenderer)

/** The library's option, as far as the parts in this folder go. */
export type Drawing = ComposeOption<
  | PieSeriesOption
  | BarSeriesOption
  | LineSeriesOption
  | RadarSeriesOption
  | GridComponentOption
  | RadarComponentOption
  | TooltipComponentOption
>

export function draw(place: HTMLElement): EChartsType {
  return init(place, undefined, { renderer: 'svg' })
}
