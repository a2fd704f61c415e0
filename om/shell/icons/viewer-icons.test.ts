/*
 * Mounts icons from the list and reads the size and view box off the resulting SVG element.
 */
import { expect, it } from 'vitest'
import { h } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { viewerIcons } from './viewer-icons.ts'

const draw = (name: string, props = {}): SVGElement => {
  const Drawn = viewerIcons.find(icon => icon.name === name)!.component!
  return mount(() => h(Drawn, props)).querySelector('svg')!
}

const size = (drawing: SVGElement) =>
  ['width', 'height', 'viewBox'].map(name => drawing.getAttribute(name))

it('draws each icon in its own size, and the whole of it in another', () => {
  expect(size(draw('icn-print'))).toEqual(['24', '24', '0 0 24 24'])
  expect(size(draw('icn-info'))).toEqual(['20', '20', '0 0 20 20'])
  expect(size(draw('dp-sub-menu-arrow'))).toEqual(['12', '24', '0 0 12 24'])
  // A given size, as text or number, replaces only width and height. The view box stays at 20
  // units, so the drawing is scaled and not cut off.
  expect(size(draw('icn-info', { width: '32', height: 32 }))).toEqual(['32', '32', '0 0 20 20'])
})
