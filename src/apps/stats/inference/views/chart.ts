import { type Picture, StatsPlot } from '../../plot/stats-plot.ts'

/** It paints itself once it stands in the page. */
export function chart(label: string, picture: Picture, small = false): HTMLElement {
  const plot = StatsPlot(label)
  plot.el.classList.add(small ? 'sta-inf-chart-s' : 'sta-inf-chart')
  plot.show(picture)
  return plot.el
}
