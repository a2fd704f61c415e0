/** Each for x and a whole order from 0 on. */
declare module 'bessel' {
  export function besseli(x: number, order: number): number
  export function besselj(x: number, order: number): number
  export function besselk(x: number, order: number): number
  export function bessely(x: number, order: number): number
}
