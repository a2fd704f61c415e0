/*
 * Runs `readColor` on small pieces of XML, all against one theme, and compares the colour and
 * opacity left after the listed changes.
 */
import { expect, it } from 'vitest'
import { readTheme } from '../read-theme.ts'
import { xml } from '../testing/drawing-fixtures.ts'
import { readColor } from './read-color.ts'

/**
 * Names only two colours, so a row that asks for another, such as accent2, relies on what
 * `readTheme` fills in.
 */
const theme = readTheme(
  xml(`<a:theme><a:themeElements><a:clrScheme>
    <a:dk1><a:sysClr val="windowText" lastClr="101010"/></a:dk1>
    <a:accent1><a:srgbClr val="4F81BD"/></a:accent1>
  </a:clrScheme></a:themeElements></a:theme>`),
)

// In the first row 75000 means 0.75: the luminance of #4f81bd falls from about 0.525 to 0.394,
// while hue and saturation stay.
it.each([
  ['<a:schemeClr val="accent1"><a:lumMod val="75000"/></a:schemeClr>', '#376092', 1],
  [
    '<a:schemeClr val="accent1"><a:lumMod val="20000"/><a:lumOff val="80000"/></a:schemeClr>',
    '#dce6f2',
    1,
  ],
  ['<a:schemeClr val="tx1"/>', '#101010', 1],
  // not in the theme: the usual colour
  ['<a:schemeClr val="accent2"/>', '#c0504d', 1],
  ['<a:schemeClr val="phClr"><a:alpha val="40%"/></a:schemeClr>', '#ff0000', 0.4],
  // Light, not the written value, is halved.
  ['<a:srgbClr val="FFFFFF"><a:shade val="50000"/></a:srgbClr>', '#bcbcbc', 1],
  ['<a:srgbClr val="000000"><a:tint val="50000"/></a:srgbClr>', '#bcbcbc', 1],
  // What is more than saturated loses light with the rest.
  [
    '<a:srgbClr val="C0504D"><a:tint val="50000"/><a:satMod val="300000"/></a:srgbClr>',
    '#ffa2a1',
    1,
  ],
  ['<a:prstClr val="dkBlue"/>', '#00008b', 1],
  ['<a:hslClr hue="7200000" sat="100%" lum="50%"/>', '#00ff00', 1],
  ['<a:srgbClr val="00FF00"><a:comp/></a:srgbClr>', '#ff00ff', 1],
])('reads %s', (color, expected, opacity) => {
  // Every row gets it, but only `phClr` takes its colour from here.
  const placeholder = { color: '#ff0000', opacity: 1 }
  expect(readColor(xml(`<a:solidFill>${color}</a:solidFill>`), { theme, placeholder })).toEqual({
    color: expected,
    opacity,
  })
})

it('takes nothing else for a colour', () => {
  expect(readColor(xml('<a:f><a:srgbClr val="url(#x)"/></a:f>'), { theme })).toBeUndefined()
  // A name that plain objects inherit must not be found among the theme's colours.
  expect(readColor(xml('<a:f><a:schemeClr val="constructor"/></a:f>'), { theme })).toBeUndefined()
})
