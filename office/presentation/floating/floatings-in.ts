import type { Node } from '#office/model/nodes/node.ts'
import { isObjectGroup } from '#office/model/selection/presentation-parts.ts'

type ObjectAtOffset = readonly [node: Node, offset: number]

/** All objects in a container or group, each group before its members. `start` is where the content begins. */
export function* floatingsIn(container: Node, start = 0): Generator<ObjectAtOffset, void> {
  for (const { node, offset } of container.iterateChildren()) {
    yield [node, start + offset]
    if (isObjectGroup(node)) yield* floatingsIn(node, start + offset + 1)
  }
}

/** Like `floatingsIn`, without the groups themselves. */
export function* boxesIn(container: Node, start?: number): Generator<ObjectAtOffset, void> {
  for (const object of floatingsIn(container, start)) {
    if (!isObjectGroup(object[0])) yield object
  }
}
