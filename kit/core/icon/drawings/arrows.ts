import type { Drawing } from '../drawing.ts'

const line = (path: string): Drawing => ({ grid: 16, parts: [{ path, line: 1.5 }] })

export const chevronUp = line('M4 10l4-4 4 4')
export const chevronDown = line('M4 6l4 4 4-4')
export const chevronLeft = line('M10 4L6 8l4 4')
export const chevronRight = line('M6 4l4 4-4 4')
export const chevronLeftDouble = line('M8 4L4 8l4 4M12.5 4l-4 4 4 4')
export const chevronRightDouble = line('M8 4l4 4-4 4M3.5 4l4 4-4 4')
export const chevronFirst = line('M11.5 4l-4 4 4 4M4.5 4v8')
export const chevronLast = line('M4.5 4l4 4-4 4M11.5 4v8')

export const triangleDown: Drawing = {
  grid: 16,
  parts: ['M4.6 6h6.8a.6.6 0 0 1 .45 1l-3.4 3.8a.6.6 0 0 1-.9 0L4.15 7a.6.6 0 0 1 .45-1Z'],
}
export const triangleRight: Drawing = {
  grid: 16,
  parts: ['M6 4.6v6.8a.6.6 0 0 0 1 .45l3.8-3.4a.6.6 0 0 0 0-.9L7 4.15a.6.6 0 0 0-1 .45Z'],
}
