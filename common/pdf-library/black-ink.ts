/** What black ink on white paper looks like, by tenths of full ink: the usual greys of offset printing. */
const greys = [
  [255, 255, 255],
  [230, 231, 232],
  [209, 211, 212],
  [188, 190, 192],
  [167, 169, 172],
  [147, 149, 152],
  [128, 130, 133],
  [109, 110, 113],
  [88, 89, 91],
  [65, 64, 66],
  [35, 31, 32],
] as const

/** For each of 256 amounts of ink, how much red, green and blue it takes from the paper */
const taken = Float32Array.from({ length: 3 * 256 }, (_, at) => {
  const [tenths, channel] = [Math.floor(at / 3) / 25.5, at % 3]
  const from = Math.min(9, Math.floor(tenths))
  const [lighter, darker] = [greys[from]![channel]!, greys[from + 1]![channel]!]
  return 255 - lighter + (tenths - from) * (lighter - darker)
})

/** `ink` is from 0 to 1, and `channel` 0 for red, 1 for green, 2 for blue. Called for each point of a picture. */
export function takenByBlack(ink: number, channel: number): number {
  return taken[3 * Math.round(255 * Math.min(1, Math.max(0, ink))) + channel]!
}
