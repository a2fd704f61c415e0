import type { PathCommand } from './path-commands.ts'

/** The text of an SVG path's `d` attribute. */
export function pathsToSvgPathData(commands: readonly PathCommand[]): string {
  return commands.map(commandText).filter(Boolean).join(' ')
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
