/*
 * Shows three tree panels: one with checkboxes, one whose nodes can be dragged, and one that asks
 * findParts for the children of a node. The first two start from the same places, built separately
 * with their own id prefix.
 */
import { defineComponent, type VNode } from 'vue'
import { type TreeNode, vTreePanel as TreePanel } from '../../index.ts'
import { specimen } from './specimen.tsx'

/**
 * Without children the member is left out altogether, not set to undefined. What is in more comes
 * last and wins.
 */
const node = (id: string, title: string, children?: TreeNode[], more: TreeNode = {}) => ({
  id,
  title,
  ...(children && { children }),
  ...more,
})

/**
 * Builds new nodes at each call, so moving nodes in one tree leaves the other alone. The prefix
 * also makes "moved-france" a valid selectedId.
 */
const places = (prefix: string): TreeNode[] => [
  node(
    `${prefix}-europe`,
    'Europe',
    [
      node(`${prefix}-france`, 'France', [
        node(`${prefix}-lyon`, 'Lyon'),
        node(`${prefix}-paris`, 'Paris', undefined, { checked: true }),
      ]),
      node(`${prefix}-norway`, 'Norway', undefined, { disabled: true }),
    ],
    { expanded: true },
  ),
  node(`${prefix}-asia`, 'Asia', [node(`${prefix}-japan`, 'Japan')]),
  node(`${prefix}-other`, 'Elsewhere'),
]

/** As a server would give them, some time later */
async function findParts({ id, title }: TreeNode): Promise<TreeNode[]> {
  await new Promise(resolve => setTimeout(resolve, 600))
  // For "Chapter 1" the second part is "lazy-1-2" with the title "Chapter 1.2". Ids extend that of
  // the parent and so stay unique at any depth.
  return [1, 2, 3].map(part => node(`${id}-${part}`, `${title}.${part}`))
}

export const TreesSection = defineComponent({
  name: 'TreesSection',
  data: () => ({
    checked: places('checked'),
    moved: places('moved'),
    lazy: [node('lazy-1', 'Chapter 1'), node('lazy-2', 'Chapter 2')],
  }),
  render() {
    const box = (tree: VNode) => <div class="gallery-box">{[tree]}</div>
    return specimen('To check, to move nodes in, and with nodes that load', [
      box(<TreePanel data={this.checked} checkbox />),
      box(<TreePanel data={this.moved} draggable selectedId="moved-france" />),
      box(<TreePanel data={this.lazy} asyncExpandFunc={findParts} expandOnSelect />),
    ])
  },
})
