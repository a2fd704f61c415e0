import type { FunctionalComponent } from 'vue'
import { type Drawing, drawIcon } from '#kit/core/icon/drawing.ts'
import type { NamedIcon } from '#kit/core/icon/icon-manager.ts'

const line = (path: string): Drawing => ({ grid: 24, parts: [{ path, line: 1.75 }] })

const drawings = {
  'btn-icn-back': line('M14.5 6l-6 6 6 6'),
  'btn-icn-next': line('M9.5 6l6 6-6 6'),
  'icn-close': line('M6 6l12 12M18 6L6 18'),
  'icn-more': line('M12 5.5v.01M12 12v.01M12 18.5v.01'),
} as const

export type ViewerIconName = keyof typeof drawings

/** The viewer's own icons, for the kit's icon component to find by name. */
export const viewerIcons: readonly NamedIcon[] = Object.entries(drawings).map(
  ([name, drawing]) => ({ name, component: drawIcon(drawing) }),
)

const components = new Map(viewerIcons.map(({ name, component }) => [name, component!]))

/** One of the viewer's icons, in the colour of the text around it. */
export const ViewerIcon: FunctionalComponent<{ name: ViewerIconName }> = ({ name }) => {
  const Drawn = components.get(name)! as FunctionalComponent
  return <Drawn />
}
ViewerIcon.props = ['name']
