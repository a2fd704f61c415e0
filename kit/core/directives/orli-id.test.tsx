/*
 * Mounts small controls in an app with `orliIdPlugin` and reads which "orli-id" attribute the
 * directive wrote on each.
 */
import { expect, it } from 'vitest'
import { defineComponent, withDirectives } from 'vue'
import { mount } from '../testing/mount.ts'
import { orliId, orliIdPlugin } from './orli-id.ts'

/**
 * `fixed` needs its explicit default: Vue would turn a missing Boolean property into false, and
 * false means no name.
 */
const ToolBox = defineComponent({
  name: 'ToolBox',
  props: { fixed: { type: [String, Boolean], default: undefined } },
  render() {
    return withDirectives(<b />, [[orliId, this.fixed]])
  },
})

const ids = (active?: boolean) => {
  const host = mount(
    () => [
      <ToolBox orliId="toolbar-button" />,
      <ToolBox orliId="toolbar-button" fixed="own" />,
      <ToolBox orliId="toolbar-button" fixed={false} />,
      <ToolBox orliId="toolbar-button" useOrliId={false} />,
    ],
    app => app.use(orliIdPlugin, { active }),
  )
  return [...host.querySelectorAll('b')].map(element => element.getAttribute('orli-id'))
}

it('names controls for automation', () => {
  // In turn: the component's property, the binding's text over it, a binding of false, and
  // `useOrliId` off.
  expect(ids()).toEqual(['toolbar-button', 'own', null, null])
})

it('names nothing where it is switched off', () => {
  expect(ids(false)).toEqual([null, null, null, null])
})
