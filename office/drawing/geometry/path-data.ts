import type { PathCommand } from './path-commands.ts'

/**
 * The text of an SVG path's `d` attribute. Empty when a number isn't finite, which guides of a box
 * without width or height can give: such a path can't be drawn.
 */
export function pathsToSvgPathData(commands: readonly PathCommand[]): string {
  const text = commands.map(commandText).filter(Boolean).join(' ')
  return /NaN|Infinity/.test(text) ? '' : text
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
    default:
      return ''
  }
}
