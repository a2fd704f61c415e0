/*
 * Shows scrolling areas: with ordinary content, disabled, virtual, and around controls that open
 * popups. The section holds no state of its own, so its content is built from the constants and
 * functions here whenever it renders. Most of them are passed on as slots, which the scrollbars
 * call for their content.
 */
import type { FunctionalComponent } from 'vue'
import {
  vButton as Button,
  vMenu as Menu,
  vMenuItem as MenuItem,
  vScrollbar as Scrollbar,
  vSingleSelect as SingleSelect,
  vVirtualScrollbar as VirtualScrollbar,
} from '../../index.ts'
import { specimen } from './specimen.tsx'

/**
 * Used both for the height of a row and as the itemSize of the virtual scrollbar; the two have to
 * agree, or the rows wouldn't stand where the scrollbar reckons them.
 */
const rowHeight = 28

const lines = () => (
  <div class="wide-lines">
    {Array.from({ length: 40 }, (_, i) => (
      <p key={i}>Line {i + 1}, which is long enough to run over the edge of its box</p>
    ))}
  </div>
)

/**
 * The end is included, hence the + 1: start 10 and end 14 give five rows, Row 11 to Row 15. Keys
 * are positions in the whole list, so a row keeps its own while the range moves.
 */
const rows = ({ start, end }: { start: number; end: number }) =>
  Array.from({ length: end - start + 1 }, (_, i) => (
    <div key={start + i} class="row" style={{ height: `${rowHeight}px` }}>
      Row {start + i + 1}
    </div>
  ))

const cities = ['Berlin', 'Lisbon', 'Madrid', 'Oslo', 'Paris', 'Rome'].map(label => ({
  label,
  value: label,
}))

/** Controls that open something, as in a form */
const openers = () => {
  const entries = () => ['Open', 'Copy', 'Move', 'Share'].map(title => <MenuItem title={title} />)
  const menu = () => <Menu>{{ default: entries }}</Menu>
  return (
    <div class="plain-box specimen-row">
      <SingleSelect options={cities} width={150} />
      <Button type="border-dropdown">{{ default: () => 'Actions', dropdown: menu }}</Button>
    </div>
  )
}

/**
 * The first and the last box hold just the controls; in the middle one a spacer of 180px pushes
 * them down, and the long lines follow below.
 */
const popupSpecimen = () =>
  specimen('Popups in a scrolling area: of little content, low in the view, of two lines', [
    <div class="scroll-box">
      <Scrollbar>{{ default: openers }}</Scrollbar>
    </div>,
    <div class="scroll-box">
      <Scrollbar>
        {{ default: () => [<div style="height: 180px" />, openers(), lines()] }}
      </Scrollbar>
    </div>,
    <div class="scroll-box low">
      <Scrollbar>{{ default: openers }}</Scrollbar>
    </div>,
  ])

export const ScrollingSection: FunctionalComponent = () => [
  popupSpecimen(),
  specimen('A scrolling area, a disabled one, and a list of 1000 rows', [
    <div class="scroll-box">
      <Scrollbar>{{ default: lines }}</Scrollbar>
    </div>,
    <div class="scroll-box">
      <Scrollbar disabled>{{ default: lines }}</Scrollbar>
    </div>,
    <div class="scroll-box">
      <VirtualScrollbar itemSize={rowHeight} total={1000}>
        {{ default: rows }}
      </VirtualScrollbar>
    </div>,
  ]),
]
