import type { ChartSeriesJson } from './chart-json.ts'

/** Moves the items of a list that has one for each point, and fills other places with null. */
type MovePoints = <Item>(list: readonly Item[]) => (Item | null)[]

/** The settings of a series whose points move to other places: those of single points go with them. */
export function movePoints(config: ChartSeriesJson, move: MovePoints): ChartSeriesJson {
  const { pointColors, pointGradients, pointMarkers, linePieces, label } = config
  const { texts, ownStyles } = label
  return {
    ...config,
    ...(pointColors && { pointColors: move(pointColors) }),
    ...(pointGradients && { pointGradients: move(pointGradients) }),
    ...(pointMarkers && { pointMarkers: move(pointMarkers) }),
    ...(linePieces && { linePieces: move(linePieces) }),
    label: {
      ...label,
      ...(texts && { texts: move(texts) }),
      ...(ownStyles && { ownStyles: move(ownStyles) }),
    },
  }
}
