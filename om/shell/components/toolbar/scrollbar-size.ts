import type { Size } from '#common/size.ts'

/** How much room the platform's scroll bars take, in px; 0 where they float over the content. */
export function measureScrollbarSize(parent: HTMLElement = document.body): Size {
  const ruler = document.createElement('div')
  ruler.className = 'scrollbar-ruler'
  ruler.style.cssText =
    'position: absolute; inset: 0 auto auto 0; z-index: -1; visibility: hidden; ' +
    'width: 100px; height: 100px; margin: 0; border: 0; padding: 0; overflow: scroll'
  parent.append(ruler)
  const size = {
    width: ruler.offsetWidth - ruler.clientWidth,
    height: ruler.offsetHeight - ruler.clientHeight,
  }
  ruler.remove()
  return size
}
