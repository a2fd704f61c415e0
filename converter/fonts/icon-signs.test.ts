/*
 * Gives `showIcons` private letters under several font names, expecting a sign, a wide blank or
 * the unchanged text, depending on the font.
 */
import { expect, it } from 'vitest'
import { showIcons } from './icon-signs.ts'

it.each([
  ['an icon as a sign', 'Font Awesome 5 Free Solid', 'Call \uf095', 'Call 📞'],
  ['nothing for a picture that no sign is like', 'FontAwesome', '\uf036!', '\u2003!'],
  ['nothing for the pictures of other icon fonts', 'icomoon', '\ue900', '\u2003'],
  ['private letters of other fonts as they are', 'Times New Roman', '\ue900', '\ue900'],
])('shows %s', (_fact, font, text, shown) => {
  expect(showIcons(font, text)).toBe(shown)
})
