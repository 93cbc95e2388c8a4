/*
 * Draws one or more lines over shared dates as SVG and translates between data and pixels.
 * `drawLines` creates the chart once and returns functions that all work on that instance. `show`
 * replaces the whole picture at each call, and the pixel conversions refer to the series it set,
 * so it has to run before them. After `remove` none of the functions may be used.
 */
import { LineChart } from 'echarts/charts'
import { GridComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { axisDates, axisValue, type Currency } from './chartText'

// The core build of ECharts contains no chart types or renderers; what `show` and `init` use must
// be registered before the first chart is created.
use([LineChart, GridComponent, SVGRenderer])

export interface ChartLine {
  name: string
  /** One for each date. */
  values: readonly number[]
  /** Currency of the values. Each currency has its own scale. */
  sign?: Currency
}

/**
 * `values[i]` of each line belongs to `dates[i]`. A single line also gets a filled area below it.
 */
interface ChartData {
  dates: readonly string[]
  lines: readonly ChartLine[]
  /** Starts the scale at 0 instead of near the lowest value. */
  fromZero: boolean
}

/**
 * By position of the line. A third line would get the first colour again.
 */
const lineColours = ['--accent-deep', '--merchant'] as const

/** Draws line charts into `place`. Import this file only dynamically: it contains the chart library. */
export function drawLines(place: HTMLElement) {
  const chart = init(place, undefined, { renderer: 'svg' })
  // The computed style is live: colours that `show` looks up follow a later change of the tokens,
  // while `label` keeps what is read here.
  const style = getComputedStyle(place)
  const colour = (token: string) => style.getPropertyValue(token).trim()
  const label = { color: colour('--text-2'), fontSize: Number.parseFloat(colour('--tag')), fontFamily: style.fontFamily }

  return {
    show({ dates, lines, fromZero }: ChartData) {
      // One axis per distinct sign, in order of first use. Lines in ￥, $ and ￥ give two axes, ￥ on
      // the left and $ on the right; lines without a sign share the axis of ''.
      const signs = [...new Set(lines.map(({ sign = '' }) => sign))]
      const last = dates.length - 1
      // Only the first, middle and last date get a label: of 30 dates, those at 0, 15 and 29. The
      // set merges equal positions when there are fewer than three dates.
      const named = new Set([0, Math.round(last / 2), last])
      // The final `true` turns merging off. Otherwise lines and axes of an earlier call would
      // remain when the new data has fewer.
      chart.setOption(
        {
          animation: false,
          grid: { left: 0, right: 0, top: 12, bottom: 0, outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' },
          xAxis: {
            type: 'category',
            boundaryGap: false,
            data: axisDates(dates),
            axisLine: { show: false },
            axisTick: { show: false },
            axisLabel: {
              ...label,
              interval: (index: number) => named.has(index),
              alignMinLabel: 'left',
              alignMaxLabel: 'right',
              showMinLabel: true,
              showMaxLabel: true,
            },
          },
          yAxis: signs.map((sign, index) => ({
            type: 'value',
            scale: !fromZero,
            splitNumber: 2,
            position: index === 0 ? 'left' : 'right',
            axisLabel: { ...label, formatter: (value: number) => axisValue(value, sign) },
            splitLine: { show: index === 0, lineStyle: { color: colour('--line') } },
          })),
          series: lines.map(({ values, sign = '' }, index) => ({
            type: 'line',
            data: values.map((value) => (Number.isFinite(value) ? value : undefined)),
            yAxisIndex: signs.indexOf(sign),
            smooth: 0.4,
            showSymbol: false,
            silent: true,
            lineStyle: { width: 2, color: colour(lineColours[index] ?? lineColours[0]) },
            areaStyle:
              lines.length > 1
                ? undefined
                : {
                    color: {
                      type: 'linear',
                      x: 0,
                      y: 0,
                      x2: 0,
                      y2: 1,
                      colorStops: [
                        { offset: 0, color: `${colour('--accent')}47` },
                        { offset: 1, color: `${colour('--accent')}00` },
                      ],
                    },
                  },
          })),
        },
        true,
      )
    },
    /** Position of a value, in px from the top left. */
    positionOf: (line: number, index: number, value: number) =>
      chart.convertToPixel({ seriesIndex: line }, [index, value]) as [x: number, y: number],
    /** Index of the date nearest to `x`, in px. */
    dateAt: (x: number) => chart.convertFromPixel({ seriesIndex: 0 }, [x, 0])[0] ?? 0,
    // ECharts doesn't follow the size of its element by itself, so call this after `place` changes
    // size.
    fit: () => void chart.resize(),
    remove: () => void chart.dispose(),
  }
}
