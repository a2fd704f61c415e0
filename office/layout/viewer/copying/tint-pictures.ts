/** Shows which pictures of these classes are selected: browsers only tint selected `img` elements, which these aren't. */
export function tintPictures(
  content: Element,
  classes: readonly string[],
  selected: Range | null,
): void {
  for (const name of classes) {
    // Browsers keep the result of this call until the pages change, which makes it the quickest one for each selection.
    for (const picture of [...content.getElementsByClassName(name)]) {
      picture.classList.toggle('orli-o-picture-selected', holdsWhole(selected, picture))
    }
  }
}

/** Ten times as quick as `containsNode` of a selection */
function holdsWhole(range: Range | null, element: Element): boolean {
  return (
    range?.intersectsNode(element) === true &&
    !element.contains(range.startContainer) &&
    !element.contains(range.endContainer)
  )
}
