/**
 * How high a line of single spacing is in terms of its font's size. Every font says so itself; a
 * reader without the font must know it, or pages fill up earlier or later than their author saw.
 */
const factors = new Map([
  ['albany', 1.15],
  ['arial', 1.15],
  ['arial narrow', 1.15],
  ['book antiqua', 1.25],
  ['bookman old style', 1.17],
  ['calibri', 1.22],
  ['calibri light', 1.22],
  ['cambria', 1.17],
  ['candara', 1.22],
  ['century gothic', 1.23],
  ['comic sans ms', 1.39],
  ['consolas', 1.17],
  ['constantia', 1.22],
  ['corbel', 1.22],
  ['courier new', 1.13],
  ['cumberland', 1.13],
  ['dejavu sans', 1.16],
  ['dejavu serif', 1.16],
  ['garamond', 1.12],
  ['georgia', 1.14],
  ['helvetica', 1.15],
  ['liberation sans', 1.15],
  ['liberation serif', 1.15],
  ['noto sans', 1.36],
  ['noto serif', 1.36],
  ['open sans', 1.36],
  ['palatino linotype', 1.35],
  ['segoe ui', 1.33],
  ['source sans pro', 1.26],
  ['tahoma', 1.21],
  ['thorndale', 1.15],
  ['times', 1.15],
  ['times new roman', 1.15],
  ['trebuchet ms', 1.16],
  ['verdana', 1.22],
])

const eastAsianFactor = 1.3

export function lineFactor(font: string, isEastAsian: boolean): number {
  const latin = factors.get(font.toLowerCase()) ?? 1.2
  return isEastAsian ? Math.max(latin, eastAsianFactor) : latin
}
