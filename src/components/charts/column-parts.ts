import { BarChart, LineChart } from 'echarts/charts'
import { GridComponent, TooltipComponent } from 'echarts/components'
import { use } from 'echarts/core'

use([BarChart, LineChart, GridComponent, TooltipComponent])
