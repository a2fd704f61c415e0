/** Opens what is collapsed and collapses what is open, for each element that matches the selector. */
window.orliToggle = selector => {
  for (const element of document.querySelectorAll(selector)) {
    element.classList.toggle('x-hidden-display')
  }
}
