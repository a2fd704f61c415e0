/** An element that shows the picture at an address, or nothing */
export function iconBlock(url: string | undefined, className: string) {
  return <div class={className} style={{ backgroundImage: url && `url(${JSON.stringify(url)})` }} />
}
