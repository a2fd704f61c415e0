import type { PathCommand } from './path-commands.ts'

/**
 * The text of an SVG path's `d` attribute, without the outlines in which a number isn't finite: those can't
 * be drawn. Guides give such numbers for a box without width or height, and some at the ends of an adjustment,
 * where an outline within the shape has become a point.
 */
export function pathsToSvgPathData(commands: readonly PathCommand[]): string {
  const text = commands.map(commandText).join(' ')
  if (!/NaN|Infinity/.test(text)) return text
  const outlines = text.split(/ (?=M)/)
  return outlines.filter(outline => !/NaN|Infinity/.test(outline)).join(' ')
}

function commandText(command: PathCommand): string {
  switch (command.action) {
    case 'M':
    case 'L':
      return `${command.action} ${command.x} ${command.y}`
    case 'Q':
      return `Q ${command.x1} ${command.y1} ${command.x} ${command.y}`
    case 'C':
      return `C ${command.x1} ${command.y1} ${command.x2} ${command.y2} ${command.x} ${command.y}`
    case 'A': {
      const { rx, ry, a, b, c, x, y } = command
      return `A ${rx} ${ry} ${a} ${b} ${c} ${x} ${y}`
    }
    case 'Z':
      return 'Z'
  }
}
