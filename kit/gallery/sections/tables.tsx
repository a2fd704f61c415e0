/*
 * Shows the data table in its variants, each drawn by a render method of its own, and a pager by
 * itself. The rows are computed, not loaded, so they are the same at each start; one table gets
 * them through an asynchronous function that plays the server. What a user changes, such as page
 * size, row order or column order, comes back as an event and is stored in the component's data,
 * from which the next render passes it down again. Searching goes another way: it calls methods of
 * the mounted table through a ref.
 */
import { escapeRegExp } from 'es-toolkit'
import { defineComponent, markRaw, type VNode } from 'vue'
import {
  vButton as Button,
  vDataTable as DataTable,
  vPagination as Pagination,
  vSearchInput as SearchInput,
  type TableColumn,
} from '../../index.ts'
import { specimen } from './specimen.tsx'
import './tables.css'

const kinds = ['Document', 'Slides', 'Spreadsheet', 'Picture']
const people = ['Ada', 'Ben', 'Cleo', 'Dora', 'Emil']
const words = ['Plan', 'Report', 'Budget', 'Notes', 'Offer', 'Minutes', 'Draft']

/**
 * One row of the tables. The column records refer to these members by name in their field, so
 * renaming one means changing the columns too.
 */
interface File {
  readonly id: number
  readonly name: string
  readonly kind: string
  readonly owner: string
  /** kB */
  readonly size: number
  /**
   * Not readonly like the rest: it is the field that the table in categories names as its
   * actionField.
   */
  shared: boolean
}

/**
 * Derives each member from the index alone. Index 0 gives "Plan 1", Document, Ada, 12 kB, shared;
 * index 1 gives "Minutes 2", Picture, Dora, 3931 kB, not shared. The factors 5, 7 and 3 share no
 * divisor with the list lengths 7, 4 and 5, so each list is used in full; a new length should keep
 * that. The remainder is below the length, which is why the assertions with ! hold.
 */
function makeFiles(count: number): File[] {
  return Array.from({ length: count }, (_, i) => ({
    id: i,
    name: `${words[(i * 5) % words.length]} ${i + 1}`,
    kind: kinds[(i * 7) % kinds.length]!,
    owner: people[(i * 3) % people.length]!,
    size: ((i * 7919) % 4000) + 12,
    shared: i % 3 === 0,
  }))
}

/** New records each time: a table keeps the state of its columns in them. */
const fileColumns = (): TableColumn[] => [
  { field: 'name', title: 'Name', pivot: true, minWidth: 120 },
  { field: 'kind', title: 'Kind' },
  { field: 'owner', title: 'Owner', tip: 'Who has made the file' },
  { field: 'size', title: 'Size in kB', align: 'right' },
]

/**
 * With low the box gets a further class, used here for the tables of six rows or fewer.
 */
const box = (table: VNode, low = false) => <div class={['table-box', { low }]}>{[table]}</div>

/** Gives a page of files as a server would, some time later. */
async function requestFiles(request: Readonly<Record<string, unknown>>) {
  // Half a second passes before the answer, so the table has to cope with rows that are not there
  // yet.
  await new Promise(resolve => setTimeout(resolve, 500))
  // Made anew for each request, because sort and reverse below work in place and would otherwise
  // carry over into the next answer.
  const files = makeFiles(95)
  // Compares as text, so "Budget 14" comes before "Budget 7". Two names are never equal, since
  // each ends in its own number.
  if (request.sort_by === 'name') files.sort((a, b) => (a.name < b.name ? -1 : 1))
  // Has to follow the sorting, as it turns round whatever order is there.
  if (request.sort_direction === 'DESC') files.reverse()
  const offset = Number(request.offset)
  // The total counts the whole list, not the page. With offset 90 and limit 10 the slice ends at
  // the 95th file and holds five items.
  return { items: files.slice(offset, offset + Number(request.limit)), total: files.length }
}

type Table = InstanceType<typeof DataTable>

export const TablesSection = defineComponent({
  name: 'TablesSection',
  // The rows in files are shared: the paged table, the one in categories and the two small ones
  // show the same objects. The 100,000 rows are marked raw, which spares Vue from making them
  // reactive; changes inside them would not cause a render. Each table has its own column records,
  // since it keeps state in them.
  data: () => ({
    files: makeFiles(46),
    manyFiles: markRaw(makeFiles(100_000)),
    columns: {
      files: fileColumns(),
      many: fileColumns(),
      remote: fileColumns(),
      grouped: [
        ...fileColumns(),
        { field: 'shared', title: 'Shared', action: 'enable', width: 110 } as TableColumn,
      ],
      unfolding: fileColumns(),
      headings: [
        { field: 'name', title: 'Name' },
        { field: 'about', title: 'About', type: 'group' },
        { field: 'kind', title: 'Kind', groupKey: 'about' },
        { field: 'owner', title: 'Owner', groupKey: 'about' },
        { field: 'size', title: 'Size', align: 'right' },
      ] as TableColumn[],
      dragged: fileColumns(),
      empty: fileColumns(),
    },
    ordered: makeFiles(6),
    page: 1,
    pageSize: 10,
    wanted: '',
  }),
  methods: {
    // Stores the text for the field, then filters the table itself. It needs the table to be
    // mounted, which holds when it is called from the field's event.
    search(text: string): void {
      this.wanted = text
      const table = this.$refs.many as Table
      // Escaped, so that a dot or bracket typed by the user stands for itself and can not make the
      // pattern invalid. The search ignores case: "plan 1" finds "Plan 1" and also "Plan 15".
      const pattern = new RegExp(escapeRegExp(text), 'i')
      if (text) table.filter({ fields: [{ name: pattern }, { owner: pattern }] })
      else void table.clearFilter()
    },
    // The 46 files make five pages at the initial size of 10, the last with six rows.
    renderPages() {
      return specimen(
        'Local rows on pages, selected by checkboxes',
        box(
          <DataTable
            aria-label="Files"
            columns={this.columns.files}
            currentData={this.files}
            selectionMode="checkbox"
            pagination={{ switchPage: true, data: 'pagination' }}
            itemsPerPage={[10, 20, 50]}
            pageSize={this.pageSize}
            {...{
              'onUpdate:pageSize': (size: number) => {
                // The size is passed in as a property, so without this the next render would hand
                // the old one back.
                this.pageSize = size
              },
            }}
          />,
        ),
      )
    },
    // The ref must stay "many": search and the button above the table reach it by that name.
    renderMany() {
      return specimen(
        '100,000 rows, of which those in view are drawn; Shift and Ctrl select more',
        [
          <div class="table-tools">
            <SearchInput
              modelValue={this.wanted}
              placeholder="Name or owner"
              {...{ 'onUpdate:modelValue': this.search }}
            />
            <Button onClick={() => (this.$refs.many as Table).clearSelectedRows()}>
              {{ default: () => 'Select none' }}
            </Button>
          </div>,
          box(
            <DataTable
              ref="many"
              aria-label="100,000 files"
              columns={this.columns.many}
              currentData={this.manyFiles}
              selectionMode="file-list"
              virtualScroll
            />,
          ),
        ],
      )
    },
    // Hands over the function instead of rows. Ordering and cutting into pages happen in
    // requestFiles, from the members of the request.
    renderRemote() {
      return specimen(
        'Rows of a server',
        box(
          <DataTable
            aria-label="Remote files"
            columns={this.columns.remote}
            data={requestFiles}
            sortMethod="remote"
            pagination
          />,
        ),
      )
    },
    // groupInfo refers to the rows by field names: kind yields four categories, and shared is also
    // the field of the column added at the end.
    renderGroups() {
      return specimen(
        'In categories, whose boxes stand for all of their rows',
        box(
          <DataTable
            aria-label="Files by kind"
            columns={this.columns.grouped}
            currentData={this.files}
            groupTable
            groupInfo={{ category: 'kind', action: 'enable', actionField: 'shared' }}
            showPagingBar="border-cover"
          />,
        ),
      )
    },
    // The slot gets the row as item; the first one reads "Plan 1 belongs to Ada and has 12 kB." In
    // the second table the columns kind and owner stand under the heading About, because their
    // groupKey equals its field.
    renderUnfolding() {
      const details = ({ item }: { item: File }) =>
        `${item.name} belongs to ${item.owner} and has ${item.size} kB.`
      return specimen('Rows that unfold, and a header of two rows', [
        box(
          <DataTable
            aria-label="Files with details"
            columns={this.columns.unfolding}
            currentData={this.files.slice(0, 5)}
            expandable={{ type: 'advance' }}
            showPagingBar={false}
          >
            {{ 'advance-expand-default': details }}
          </DataTable>,
          true,
        ),
        box(
          <DataTable
            aria-label="Files under headings"
            columns={this.columns.headings}
            currentData={this.files.slice(0, 4)}
            showPagingBar={false}
          />,
          true,
        ),
      ])
    },
    renderOrdered() {
      const actions = ({ item }: { item: File }) => (
        <Button
          size="small"
          onClick={() => {
            // Puts a new array in place of the old one and compares by id, so it does not matter
            // whether the item is the stored object or a reactive proxy of it.
            this.ordered = this.ordered.filter(({ id }) => id !== item.id)
          }}
        >
          {{ default: () => 'Remove' }}
        </Button>
      )
      return specimen(
        'Rows and columns to be dragged to other places, and actions of the row under the pointer',
        box(
          <DataTable
            aria-label="Files in their own order"
            columns={this.columns.dragged}
            currentData={this.ordered}
            isDraggable
            columnMoveable
            showPagingBar={false}
            onReorder={(rows: readonly object[]) => {
              // The new order has to be kept here, as currentData would otherwise bring back the
              // old one.
              this.ordered = rows as File[]
            }}
            {...{
              'onUpdate:columns': (moved: readonly TableColumn[]) => {
                // Copied, because the event gives a readonly array and the state holds a mutable
                // one.
                this.columns.dragged = [...moved]
              },
            }}
          >
            {{ 'row-hover-action': actions }}
          </DataTable>,
          true,
        ),
      )
    },
    // Gets neither data nor currentData, so the text for an empty table appears.
    renderEmpty() {
      return specimen(
        'Empty',
        box(
          <DataTable
            aria-label="No files"
            columns={this.columns.empty}
            emptyText="There are no files yet."
            showPagingBar={false}
          />,
          true,
        ),
      )
    },
    // Needs no rows, just their number: 950 make 95 pages of 10 or 48 pages of 20.
    renderPager() {
      return specimen(
        'A pager by itself',
        <div class="table-tools">
          <Pagination
            style="flex: 1"
            total={950}
            modelValue={this.page}
            itemsPerPage={[10, 20]}
            {...{
              'onUpdate:modelValue': (page: number) => {
                this.page = page
              },
            }}
          />
        </div>,
      )
    },
  },
  // specimen uses the title as key, so the titles in this list have to differ.
  render() {
    return [
      this.renderPages(),
      this.renderMany(),
      this.renderRemote(),
      this.renderGroups(),
      this.renderUnfolding(),
      this.renderOrdered(),
      this.renderEmpty(),
      this.renderPager(),
    ]
  },
})
