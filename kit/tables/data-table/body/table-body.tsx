/*
 * Chooses and draws one of four bodies: the notice of an empty table, rows by category, cards, or
 * a plain table of rows. These are functions and not components, so their references, such as
 * `scrollbar` and `table-body`, are there for the table's own methods to look up. Each row of the
 * plain table is a `BodyRow`, which from then on follows the table's state itself.
 */
import type { VNode } from 'vue'
import { $emit } from '#kit/core/events/registry.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { rowCards } from '../cells/row-cards.tsx'
import { GroupNode } from '../groups/group-node.tsx'
import type { DataTableHost } from '../table-host.ts'
import { BodyRow } from './body-row.tsx'
import { ColGroup } from './col-group.tsx'

/** What stands below the header: the rows in their scroll area, or what says that there are none. */
export function tableBody(table: DataTableHost): VNode {
  if (table.isEmpty || table.isEmptyWithFilteredData) return emptyBody(table)
  // Called inside the scrollbar's slot, so the state read here is followed by the scrollbar's
  // drawing.
  const content = () => {
    // Categories come before cards: a table with categories is drawn in groups on mobile as well.
    if (table.groupTable) return groupedRows(table)
    return table.isMobile ? rowCards(table) : plainRows(table)
  }
  const classes = [
    'v-table-content',
    { 'auto-row-height': table.autoRowHeight, expandable: table.expandType },
  ]
  // The first call fixes the event's name while drawing; the function it returns sends that event
  // on without arguments.
  const forward =
    (event: 'reach-top' | 'reach-bottom' | 'not-reach-top' | 'not-reach-bottom') => () =>
      $emit(table, event)
  return (
    <Scrollbar
      ref="scrollbar"
      activeAdaptiveScrollbar={table.activeAdaptiveScrollbar}
      onScroll={table.onScroll}
      onReachTop={forward('reach-top')}
      onReachBottom={forward('reach-bottom')}
      onNotReachTop={forward('not-reach-top')}
      onNotReachBottom={forward('not-reach-bottom')}
    >
      {{ default: () => <div class={classes}>{content()}</div> }}
    </Scrollbar>
  )
}

function emptyBody({ $slots, emptyText, isEmpty }: DataTableHost): VNode {
  // If both conditions hold, the slot for a table without any data wins.
  const slot = isEmpty ? $slots['empty-area'] : $slots['empty-area-in-filtered-data']
  return (
    <div class="v-table-empty-body">
      {slot?.() ?? (emptyText && <div class="empty-wrapper">{emptyText}</div>)}
    </div>
  )
}

function plainRows(table: DataTableHost): VNode {
  // Fetched once for all rows, so that they share one object and aren't redrawn over differing
  // slots.
  const tableSlots = table.innerSlots()
  // Without categories a row's place is simply its index. The key comes from the row itself, so
  // its component moves along when the order changes.
  return (
    <div class="v-table-body" ref="table-body">
      <table role="none" style={table.tableOffsetStyle} onMouseleave={table.onMouseLeave}>
        <ColGroup
          columns={table.activeColumns}
          columnIdField={table.fieldInfo.columnKey}
          colsData={table.colsData}
          followHeadColGroup
        />
        <tbody class="v-table-tbody" role="none">
          {table.currentVisible.map(({ index, item }) => (
            <BodyRow
              key={table.keyOfRow(item)}
              {...{ table, row: item, index, place: index, tableSlots }}
            />
          ))}
        </tbody>
      </table>
      {table.virtualScroll && <div style={table.virtualBodyStyle} />}
    </div>
  )
}

function groupedRows(table: DataTableHost): VNode {
  return (
    <div class="v-table-body" ref="table-body">
      <GroupNode
        ref="group-node"
        table={table}
        categories={table.categories}
        groupInfo={table.mergedGroupInfo}
        tableSlots={table.innerSlots()}
        orliId={table.partId('gn')}
      />
    </div>
  )
}
