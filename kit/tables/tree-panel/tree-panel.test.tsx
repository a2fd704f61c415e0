/*
 * Drives the tree panel in a real browser and compares what it draws, what it emits and what it
 * writes onto the owner's records. Small helpers make the records, mount a panel over them and
 * read the rows and the shape of the tree back. Tests that change the data after mounting do so
 * through reactive objects, so that the panel's watchers notice, and wait a tick before they look
 * at the outcome. Methods are called on the instance that a `ref` among the props receives, which
 * is there only once the panel is mounted.
 */
import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { orliIdPlugin } from '#kit/core/directives/orli-id.ts'
import { createDOMEvent } from '#kit/core/dom/events.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { DragDropManagerPlugin } from '../drag/drag-drop-manager.ts'
import type { TreeNode } from './tree-node.ts'
import { TreePanel } from './tree-panel.tsx'

/**
 * `more` is spread last and so wins over the usual fields. The default list is a new one at each
 * call, so pushing into one node's children never reaches another's.
 */
const node = (id: string, children: TreeNode[] = [], more: TreeNode = {}): TreeNode => ({
  id,
  title: id,
  children,
  ...more,
})

function show(data: TreeNode[], props: object = {}): void {
  mount(
    () => <TreePanel data={data} {...props} />,
    app => app.use(DragDropManagerPlugin),
  )
}

/**
 * The `!` only quiets the type checker: a node that isn't drawn gives null, which some tests
 * expect. With two trees on the page, the first match wins.
 */
const row = (id: string) =>
  document.querySelector<HTMLElement>(`.v-tree-panel-node-wrapper[node-id="${id}"]`)!
const box = (id: string) => page.elementLocator(row(id)).getByRole('checkbox')
/**
 * A leaf becomes its id, a node with children a pair of id and list: c with the child d gives
 * ['c', ['d']].
 */
const shown = (nodes: readonly TreeNode[]): unknown =>
  nodes.map(({ id, children }) =>
    (children as TreeNode[]).length ? [id, shown(children as TreeNode[])] : id,
  )

it('opens, shuts and selects by key, passing what cannot be selected', async () => {
  const selected = vi.fn()
  show([node('a', [node('b', [], { disabled: true }), node('c')]), node('d')], {
    onSelected: selected,
  })
  // Keys go to the focused element, and the handler sits on the root list.
  page.getByRole('tree').element().focus()
  await userEvent.keyboard('{ArrowDown}{ArrowRight}')
  await expect.element(page.elementLocator(row('c'))).toBeVisible()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}')
  // The first key down selects a, as nothing was selected before. Of the three later ones, the
  // first passes the disabled b and selects c, the second selects d, and the last finds nothing
  // below and emits nothing.
  expect(selected.mock.calls.map(([[{ id }]]) => id)).toEqual(['a', 'c', 'd'])
})

it('checks what is below, and sums up what is above', async () => {
  const tree = [
    node('top', [node('a', [node('a1'), node('off', [], { disabled: true })]), node('b')], {
      expanded: true,
    }),
  ]
  const data = ref(tree)
  show(data.value, { checkbox: true })
  // `top` comes expanded, so that the box of a can be clicked.
  await userEvent.click(row('a').querySelector('.v-checkbox-icon')!)
  const checked = [...(data.value[0]!.children as TreeNode[])].map(child => child.checked)
  // a counts as checked although its disabled child stays unchecked, while b isn't touched. One of
  // two children is then checked, which makes `top` indeterminate.
  expect(checked).toEqual([true, false])
  expect(data.value[0]!._indeterminate).toBe(true)
  const [a1, off] = (data.value[0]!.children as TreeNode[])[0]!.children as TreeNode[]
  expect([a1!.checked, off!.checked]).toEqual([true, false])
  expect(box('top').element()).toBeTruthy()
})

it('loads children once, and can try again after a failure', async () => {
  const load = vi
    .fn<() => Promise<TreeNode[]>>()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue([node('child')])
  const tree = ref<InstanceType<typeof TreePanel>>()
  show([node('a')], { asyncExpandFunc: load, ref: tree })
  await expect(tree.value!.expandNode('a')).rejects.toThrow('offline')
  // `load` resets `_loading` in its `finally`, so a failure leaves no spinner behind.
  expect(document.querySelector('.v-tree-panel-spin-icon')).toBeNull()
  // The second call finds the promise of the first in `loads` and waits for it. The failed load is
  // no longer there, or both would get its error again.
  await Promise.all([tree.value!.expandNode('a'), tree.value!.expandNode('a')])
  await vi.waitUntil(() => row('child'))
  // One failure and one load shared by two callers make two calls.
  expect(load).toHaveBeenCalledTimes(2)
})

it('loads the children of nodes without ids for each of them', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const load = async ({ title }: TreeNode) => [{ title: `${title}.1` }]
  const tree = ref<InstanceType<typeof TreePanel>>()
  show([{ title: 'a' }, { title: 'b' }], { asyncExpandFunc: load, ref: tree })
  // Without ids, `keyOf` gives the record itself. If the empty id were the key, b would wait for
  // the load of a and get no children of its own.
  await Promise.all([tree.value!.toggleExpand(0), tree.value!.toggleExpand(1)])
  expect(tree.value!.flattenNodes.map(({ title }) => title)).toEqual(['a', 'a.1', 'b', 'b.1'])
  // The number is a place among the top nodes: 1 still means b, although a.1 now comes second in
  // `flattenNodes`.
  await tree.value!.toggleExpand(1)
  await expect.element(page.getByText('b.1')).not.toBeVisible()
})

it('opens a node in a branch that was never open, which nobody waits for', async () => {
  const tree = ref<InstanceType<typeof TreePanel>>()
  show([node('a', [node('b', [node('c')])])], { ref: tree })
  const { nodesMap } = tree.value!
  // b opens inside the shut a, where no slide runs whose end could settle the promise.
  // `setNodeExpanded` must see that b isn't drawn and wait for a tick instead, or this line would
  // hang.
  await tree.value!.setNodeExpanded(nodesMap.get('b')!, true, { wait: true })
  await tree.value!.setNodeExpanded(nodesMap.get('a')!, true, { wait: true })
  await expect.element(page.elementLocator(row('c'))).toBeVisible()
})

it('waits no longer for a node that is taken away as it opens', async () => {
  const tree = ref<InstanceType<typeof TreePanel>>()
  show([node('a', [node('b')]), node('c')], { ref: tree })
  const opened = tree.value!.setExpand(0, true, false, true)
  // Runs before the opening gets past its first await, so a is gone by the time `setNodeExpanded`
  // asks whether to wait for a slide.
  tree.value!.nodes.shift()
  await opened
  expect(row('a')).toBeNull()
})

it('finds a node again whose ancestors are loaded anew', async () => {
  const load = async ({ id }: TreeNode) => [node(`${id}.1`)]
  const selected = vi.fn()
  const tree = ref<InstanceType<typeof TreePanel>>()
  show([node('a')], { asyncExpandFunc: load, ref: tree, onSelected: selected })
  await tree.value!.expandNode('a')
  await tree.value!.expandNode('a.1')
  // `openAncestors` passes over nodes that are open, so both are shut here to have them opened
  // again. Loading a anew then replaces the record of a.1, which is why each step looks its node
  // up by id.
  await tree.value!.setExpandByNodeId('a.1', false)
  await tree.value!.setExpandByNodeId('a', false)
  // The argument of `toBe` is evaluated after the await, when the new row has been drawn.
  expect(await tree.value!.selectNode('a.1.1', true, true)).toBe(row('a.1.1'))
  expect(selected.mock.lastCall![1].path.map(({ id }: TreeNode) => id)).toEqual([
    'a',
    'a.1',
    'a.1.1',
  ])
})

it('is opened, chosen from and filled by the places of its nodes', async () => {
  const data = [node('a'), node('b')]
  const load = vi.fn(async ({ id }: TreeNode) => [node(`${id}.1`)])
  const [tree, selected] = [ref<InstanceType<typeof TreePanel>>(), vi.fn()]
  show(data, { asyncExpandFunc: load, ref: tree, onSelected: selected })
  await tree.value!.fetchChildByPath(1)
  // Only ids are compared, as the tree adds fields of its own to the records.
  expect(load.mock.calls.map(([{ id }]) => id)).toEqual(['b'])
  await tree.value!.setExpand(1, true)
  await expect.element(page.elementLocator(row('b.1'))).toBeVisible()
  await tree.value!.toggleExpand(1)
  await expect.element(page.elementLocator(row('b.1'))).not.toBeVisible()
  tree.value!.setSelect(0)
  expect(selected.mock.lastCall![0]).toMatchObject([{ id: 'a' }])
})

it('names its parts for automation, and its nodes for screen readers', async () => {
  const data = [node('A 1', [node('b')], { expanded: true })]
  const host = mount(
    () => <TreePanel data={data} checkbox orliId="tree" />,
    app => app.use(orliIdPlugin),
  )
  const ids = [...host.querySelectorAll('ul, li, .tree-panel-arrow, .v-checkbox-wrapper')].map(
    element => element.getAttribute('orli-id'),
  )
  // In document order, list, item, arrow and checkbox, first for the top node and then for its
  // child. An item's key drops spaces and capitals, "A 1" giving "a1", whereas the name of the
  // subtree keeps "A 1" as it is.
  expect(ids).toEqual([
    ...['tree', 'tree-a1', 'tree-arrow-a1', 'tree-checkbox-a1'],
    ...['tree-A 1-subtree', 'tree-A 1-subtree-b'],
    ...['tree-A 1-subtree-arrow-b', 'tree-A 1-subtree-checkbox-b'],
  ])
  // With `exact`, a name that also took in the text of the branch below would not pass.
  await expect.element(page.getByRole('treeitem', { name: 'A 1', exact: true })).toBeVisible()
  await expect.element(page.getByRole('checkbox', { name: 'b', exact: true })).toBeVisible()
})

it('takes in what the owner adds, and leaves the other checks alone', async () => {
  const locked = node('locked', [node('free')], { disabled: true, checked: true })
  const data = ref([node('top', [node('a', [], { checked: true })]), locked])
  show(data.value, { checkbox: true })
  const [top, { children }] = data.value as [TreeNode, TreeNode]
  const free = (children as TreeNode[])[0]!
  // Written after mounting, so the next preparation meets an unchecked child under a checked
  // parent and has to leave it so.
  free.checked = false
  ;(top.children as TreeNode[]).push(node('b', [], { disabled: true }), node('c'))
  // The watcher of `flattenNodes` prepares the new nodes only when the tick is flushed.
  await nextTick()
  const states = (top.children as TreeNode[]).map(({ level, checked }) => [level, checked])
  // c takes over the check of `top`, but the disabled b doesn't. In "0-0-1" the first 0 is fixed,
  // the second is the place of `top`, and the 1 is that of b.
  expect(states).toEqual([
    ['0-0-0', true],
    ['0-0-1', false],
    ['0-0-2', true],
  ])
  expect([top.checked, free.checked]).toEqual([true, false])
})

it('checks all of a branch that comes under a checked node', async () => {
  const branch = node('branch', [node('leaf'), node('off', [], { disabled: true })])
  const data = ref([node('top', [], { checked: true }), branch])
  show(data.value, { checkbox: true })
  const [top, moved] = data.value as [TreeNode, TreeNode]
  // Taken out and put in within one tick, so the watcher sees the branch only in its new place.
  data.value.pop()
  ;(top.children as TreeNode[]).push(moved)
  await nextTick()
  const checks = [top, moved, ...(moved.children as TreeNode[])].map(({ checked }) => checked)
  expect(checks).toEqual([true, true, true, false])
})

/**
 * Presses on one row, moves and lets go over another. A negative offset counts up from the lower
 * edge of the target, a positive one down from its top.
 */
function drag(id: string, onto: string, offset: number): void {
  const at = (element: HTMLElement, y: number) => {
    const { left, top } = element.getBoundingClientRect()
    return { clientX: left + 30, clientY: top + y, bubbles: true, cancelable: true }
  }
  const target = row(onto)
  const place = at(target, offset < 0 ? target.offsetHeight + offset : offset)
  row(id).dispatchEvent(new MouseEvent('mousedown', at(row(id), 10)))
  // Far enough to count as a drag, wherever the target is.
  target.dispatchEvent(new MouseEvent('mousemove', { ...place, clientX: place.clientX + 40 }))
  target.dispatchEvent(new MouseEvent('mouseup', place))
}

it.each([
  {
    onto: 'b',
    offset: 14,
    result: [
      ['b', ['a']],
      ['c', ['d']],
    ],
    what: 'into a leaf',
  },
  { onto: 'b', offset: -1, result: ['b', 'a', ['c', ['d']]], what: 'after a node' },
  { onto: 'a', offset: 14, result: ['a', 'b', ['c', ['d']]], what: 'onto itself' },
])('moves a node $what', async ({ onto, offset, result }) => {
  const data = ref([node('a'), node('b'), node('c', [node('d')])])
  show(data.value, { draggable: true, expandOnSelect: false })
  drag('a', onto, offset)
  // Nothing is awaited: the move is finished when the dispatch of `mouseup` returns.
  expect(shown(data.value)).toEqual(result)
  // The moved node has a new `_parentNode`. Were that enumerable, parent and child would form a
  // circle, on which `JSON.stringify` throws.
  expect(() => JSON.stringify(data.value)).not.toThrow()
})

it('shows no drag any more when its owner refuses the drop', async () => {
  const data = ref([node('a'), node('b')])
  const getDraggingProps = () => ({ onBeforeDrop: () => false })
  show(data.value, { draggable: true, getDraggingProps })
  drag('a', 'b', 14)
  // The classes follow the state of the drag only at the next drawing.
  await nextTick()
  expect(shown(data.value)).toEqual(['a', 'b'])
  expect(document.querySelector('.dragging, .v-tree-panel-dragging')).toBeNull()
})

it('moves nodes whose owner has other elements than list items for them', () => {
  const data = ref([node('a'), node('b')])
  show(data.value, { draggable: true, getListItemTag: () => 'div' })
  drag('a', 'b', 14)
  expect(shown(data.value)).toEqual([['b', ['a']]])
})

it('moves a node with a finger that has been held on it', () => {
  const data = ref([node('a'), node('b')])
  show(data.value, { draggable: true })
  // Measured before the drag begins, so that nothing it draws can shift the places.
  const [start, end] = ['a', 'b'].map(id => row(id).getBoundingClientRect())
  const touch = (type: string, clientY: number) => {
    const point = new Touch({
      identifier: 1,
      target: row('a'),
      clientX: 60,
      clientY,
      pageY: clientY,
    })
    // At the end no finger is left in `touches`, only in `changedTouches`. The events all go to
    // the row of a, as a touch keeps the target it began on, so the row below must be found from
    // the coordinates.
    const touches = type === 'touchend' ? [] : [point]
    const event = { bubbles: true, cancelable: true, touches, changedTouches: [point] }
    row('a').dispatchEvent(new TouchEvent(type, event))
  }
  row('a').dispatchEvent(createDOMEvent('long-press', { pageX: 60, pageY: start!.top + 5 }))
  touch('touchmove', end!.top + 14)
  touch('touchend', end!.top + 14)
  expect(shown(data.value)).toEqual([['b', ['a']]])
})

it('refuses to move a node into its own branch', async () => {
  const data = ref([node('c', [node('d')], { expanded: true })])
  show(data.value, { draggable: true })
  drag('c', 'd', 14)
  // Were c put into d, the two would hang only from each other and drop out of the tree.
  expect(shown(data.value)).toEqual([['c', ['d']]])
})

it('takes no item of another tree for its own, even of the same name', () => {
  const trees = [ref([node('a'), node('b')]), ref([node('b')])]
  for (const { value } of trees) show(value, { draggable: { draggingId: 'shared' } })
  const [, , other] = document.querySelectorAll<HTMLElement>('.v-tree-panel-node-wrapper')
  // Comes before measuring, as the rectangle is relative to the viewport and scrolling would make
  // it stale.
  other!.scrollIntoView()
  const { left, top } = other!.getBoundingClientRect()
  const place = { clientX: left + 40, clientY: top + 14, bubbles: true }
  row('a').dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  other!.dispatchEvent(new MouseEvent('mousemove', place))
  other!.dispatchEvent(new MouseEvent('mouseup', place))
  // Both trees have a b. Going by the id alone, the first tree would put a into its own b and give
  // [['b', ['a']]].
  expect(trees.map(({ value }) => shown(value))).toEqual([['a', 'b'], ['b']])
})
