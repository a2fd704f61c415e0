/*
 * Checks where scatter points land when a chart also has bars, by reading small plots written as
 * XML and comparing the JSON that comes out. Groups are joined to axes by id, so points may share
 * the axes of the bars or have a pair of their own. That choice decides how an x becomes a place
 * among the categories.
 */
import { expect, it } from 'vitest'
import { numbers, read, series } from '../testing/chart-fixtures.ts'

const axisIds = (...ids: number[]) => ids.map(id => `<c:axId val="${id}"/>`).join('')
const axis = (kind: string, id: number, place: string, scaling = '') =>
  `<c:${kind}><c:axId val="${id}"/><c:scaling>${scaling}</c:scaling><c:axPos val="${place}"/></c:${kind}>`

const points = (x: number[], y: number[], more = '') =>
  series('Target', more + numbers('xVal', x) + numbers('yVal', y))

it('stands points among the categories of bars, by the axis that they have', () => {
  const bars = `${series('Done', numbers('val', [10, 20, 15, 12]))}${axisIds(1, 2)}`
  const curveOf = (direction: string, dots: string, more = '') => {
    const plot = `<c:barChart><c:barDir val="${direction}"/>${bars}</c:barChart>
      <c:scatterChart>${dots}</c:scatterChart>${axis('catAx', 1, 'b')}${axis('valAx', 2, 'l')}${more}`
    const { data, config } = read(plot)!
    expect(data[0]).toEqual(['', '1', '2', '3', '4'])
    return config.plotArea.series.find(({ type }) => type === 'scatter')?.curve
  }
  // On the category axis itself x counts categories from 1 while places count from 0, so 2.5
  // becomes 1.5, halfway between the second and the third.
  expect(curveOf('col', points([2, 2.5], [18, 7]) + axisIds(1, 2))).toEqual([
    [1, 18],
    [1.5, 7],
  ])
  const ends = (min: number, max: number) => `<c:min val="${min}"/><c:max val="${max}"/>`
  const own = axis('valAx', 3, 't', ends(0, 25)) + axis('valAx', 4, 'r', ends(0, 4))
  // Beside lying bars y gives the place and x the value. Four categories share the axis from 0 to
  // 4, which begins half a category before the first, so y = 0.5 becomes -0.5 + 4 × 0.5 / 4 = 0.
  expect(curveOf('bar', points([12, 18], [0.5, 3.5]) + axisIds(3, 4), own)).toEqual([
    [0, 12],
    [3, 18],
  ])
})

it('keeps the axis of the categories as it is where the points come first', () => {
  const bars = series('Done', `<c:order val="1"/>${numbers('val', [10, 20])}`)
  const plot = `<c:barChart>${bars}${axisIds(1, 2)}</c:barChart>
    <c:scatterChart>${points([1, 2], [18, 7], '<c:order val="0"/>')}${axisIds(1, 2)}</c:scatterChart>${axis('catAx', 1, 'b')}${axis('valAx', 2, 'l')}`
  const { step, scaling } = read(plot)!.config.plotArea.xAxis!
  expect([step, scaling.min, scaling.max]).toEqual([undefined, undefined, undefined])
})

it('gives points that come first an axis of numbers, and the bars behind them one of names', () => {
  const plot = `<c:scatterChart>${points([10, 50], [1, 5])}${axisIds(1, 2)}</c:scatterChart>
    <c:barChart>${series('Done', numbers('val', [10, 20]))}${axisIds(3, 4)}</c:barChart>
    ${axis('valAx', 1, 'b')}${axis('valAx', 2, 'l')}${axis('catAx', 3, 't')}${axis('valAx', 4, 'r')}`
  const { xAxis, xAxis2 } = read(plot)!.config.plotArea
  // `xAxis` is axis 3 of the bars here: an axis of names goes before that of the points, which
  // moves to `xAxis2` although its group comes first.
  expect([xAxis!.facesNames, xAxis!.scaling.max]).toEqual([undefined, undefined])
  expect(xAxis2).toMatchObject({ facesNames: true, scaling: { min: 0, max: 60 } })
})

it('draws the errors of such points where they stand', () => {
  const errors =
    '<c:errBars><c:errDir val="x"/><c:errValType val="fixedVal"/><c:val val="0.5"/></c:errBars>'
  const plot = `<c:barChart>${series('Done', numbers('val', [10, 20]))}${axisIds(1, 2)}</c:barChart>
    <c:scatterChart>${points([2], [18], errors)}${axisIds(1, 2)}</c:scatterChart>${axis('catAx', 1, 'b')}${axis('valAx', 2, 'l')}`
  // x = 2 is place 1, so an error of 0.5 runs from 0.5 to 1.5, at the value 18.
  expect(read(plot)!.config.plotArea.spans).toMatchObject([
    { ranges: [[18, 0.5, 1.5]], isFree: true, isAcross: true },
  ])
})
