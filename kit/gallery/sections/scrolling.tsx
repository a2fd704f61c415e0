import type { FunctionalComponent } from 'vue'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { VirtualScrollbar } from '#kit/core/scrollbar/virtual-scrollbar.tsx'
import { specimen } from './specimen.tsx'

const rowHeight = 28

const lines = () => (
  <div class="wide-lines">
    {Array.from({ length: 40 }, (_, i) => (
      <p key={i}>Line {i + 1}, which is long enough to run over the edge of its box</p>
    ))}
  </div>
)

const rows = ({ start, end }: { start: number; end: number }) =>
  Array.from({ length: end - start + 1 }, (_, i) => (
    <div key={start + i} class="row" style={{ height: `${rowHeight}px` }}>
      Row {start + i + 1}
    </div>
  ))

export const ScrollingSection: FunctionalComponent = () =>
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
  ])
