import { BarChart, type BarSeriesOption, LineChart, type LineSeriesOption } from 'echarts/charts'
import { PieChart, type PieSeriesOption } from 'echarts/charts'
import {
  GridComponent,
  type GridComponentOption,
  TooltipComponent,
  type TooltipComponentOption,
} from 'echarts/components'
import { type ComposeOption, type EChartsType, init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

/** The parts of the library that charts of this app are made of. Only `ChartView` loads this file. */
use([PieChart, BarChart, LineChart, GridComponent, TooltipComponent, SVGRenderer])

export type Drawing = ComposeOption<
  PieSeriesOption | BarSeriesOption | LineSeriesOption | GridComponentOption | TooltipComponentOption
>

export function draw(place: HTMLElement): EChartsType {
  return init(place, undefined, { renderer: 'svg' })
}
