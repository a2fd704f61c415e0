import { expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { DragDropManagerPlugin } from '../drag/drag-drop-manager.ts'
import type { TreeNode } from './tree-node.ts'
import { TreePanel } from './tree-panel.tsx'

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

const row = (id: string) =>
  document.querySelector<HTMLElement>(`.v-tree-panel-node-wrapper[node-id="${id}"]`)!
const box = (id: string) => page.elementLocator(row(id)).getByRole('checkbox')
const shown = (nodes: readonly TreeNode[]): unknown =>
  nodes.map(({ id, children }) =>
    (children as TreeNode[]).length ? [id, shown(children as TreeNode[])] : id,
  )

it('opens, shuts and selects by key, passing what cannot be selected', async () => {
  const selected = vi.fn()
  show([node('a', [node('b', [], { disabled: true }), node('c')]), node('d')], {
    onSelected: selected,
  })
  page.getByRole('tree').element().focus()
  await userEvent.keyboard('{ArrowDown}{ArrowRight}')
  await expect.element(page.elementLocator(row('c'))).toBeVisible()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}')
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
  await userEvent.click(row('a').querySelector('.v-checkbox-icon')!)
  const checked = [...(data.value[0]!.children as TreeNode[])].map(child => child.checked)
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
  expect(document.querySelector('.v-tree-panel-spin-icon')).toBeNull()
  await Promise.all([tree.value!.expandNode('a'), tree.value!.expandNode('a')])
  await vi.waitUntil(() => row('child'))
  expect(load).toHaveBeenCalledTimes(2)
})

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
  expect(shown(data.value)).toEqual(result)
  expect(() => JSON.stringify(data.value)).not.toThrow()
})

it('refuses to move a node into its own branch', async () => {
  const data = ref([node('c', [node('d')], { expanded: true })])
  show(data.value, { draggable: true })
  drag('c', 'd', 14)
  expect(shown(data.value)).toEqual([['c', ['d']]])
})
