/** For tests: the color that a picture shows at a place, from 0 to 1 in both directions. */
export async function colorsAt(
  url: string,
  places: readonly (readonly [x: number, y: number])[],
): Promise<string[]> {
  const image = new Image()
  image.src = url
  await image.decode()
  const canvas = new OffscreenCanvas(200, 200)
  const context = canvas.getContext('2d')!
  context.drawImage(image, 0, 0, 200, 200)
  return places.map(([x, y]) => {
    const [red, green, blue, opacity] = context.getImageData(x * 200, y * 200, 1, 1).data
    return opacity === 0 ? 'none' : [red, green, blue].join(' ')
  })
}
