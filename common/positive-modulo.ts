/** For a positive `n`, from 0 to n − 1, whatever the sign of `a`. */
export function positiveModulo(a: number, n: number): number {
  return a < 0 ? (n - (-a % n)) % n : a % n
}
