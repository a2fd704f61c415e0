import { toRadians } from '#office/drawing/math/angles.ts'
import { Matrix } from '#office/drawing/math/matrix.ts'
import type { Watermark } from '#office/schema/containers/document-settings.ts'
import type { PageSize } from '#office/schema/node-state.ts'

/** Draws one kind of watermark, in the middle of a page's content and turned about it. */
export abstract class WatermarkCreator {
  /** Nothing where there is nothing to show. */
  abstract create(watermark: Watermark, content: PageSize): SVGElement | undefined

  /** For apps that copy a drawing, which may need ids of its own; nothing here does. */
  onClone(_drawing: Element): void {}

  /** What makes the turned item as large as the page's content allows; 0 for an item without a size. */
  protected computeScale(content: PageSize, { width, height }: PageSize, angle: number): number {
    const cos = Math.abs(Math.cos(toRadians(angle)))
    const sin = Math.abs(Math.sin(toRadians(angle)))
    const across = width * cos + height * sin
    const down = width * sin + height * cos
    return across && down ? Math.min(content.width / across, content.height / down) : 0
  }

  protected computeTransformMatrixString(content: PageSize, item: PageSize, angle: number): string {
    return Matrix.createRotate(angle, content.width / 2, content.height / 2)
      .translate((content.width - item.width) / 2, (content.height - item.height) / 2)
      .toString()
  }
}
