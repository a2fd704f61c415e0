import type { Coord } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { UserInfo } from '../workbook/access.ts'
import { SheetCommentStore } from '../workbook/sheet-comment-store.ts'
import type { WorkbookSnapshot } from '../workbook/snapshot.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { WorkbookSerializer } from '../workbook/workbook-serializer.ts'
import { ExternalManager } from './links/external-manager.ts'
import { ProtectionResult } from './protection/protection-result.ts'
import { RuleStore } from './protection/rule-store.ts'
import { SheetController } from './sheet/sheet-controller.ts'
import { WorkbookController } from './workbook/workbook-controller.ts'

declare module '../workbook/parts.ts' {
  interface WorkbookParts {
    control: WorkbookControl
    sheetController: SheetController
  }
}

/** What changes a workbook, and all that matters only to those who do. */
export class WorkbookControl {
  readonly controller: WorkbookController
  readonly ruleStore = new RuleStore()
  readonly externalManager = new ExternalManager()
  readonly #workbook: Workbook

  constructor(workbook: Workbook) {
    this.#workbook = workbook
    this.controller = new WorkbookController(workbook)
  }

  /** To be called once the workbook has this control: its parts find each other through the workbook. */
  init(): void {
    this.controller.init()
    this.externalManager.onExternalChanged((linkId, info) => {
      this.#workbook.getNotifier()?.onExternalChanged(linkId, info)
    })
  }

  read({ comment, protection, externals }: WorkbookSnapshot): void {
    this.#workbook.setCommentStore(SheetCommentStore.fromJSON(comment))
    this.ruleStore.init(protection ?? [])
    this.externalManager.init(externals)
  }

  /** Whether no rule keeps the user from changing the cell. */
  isAllowed(sheetId: string, cell: Coord, user: UserInfo): boolean {
    const { ruleController } = this.controller
    const answer = ruleController.checkProtectedCoords(sheetId, [cell], user, { warning: true })
    return answer !== ProtectionResult.REJECT
  }

  createSheetController(sheet: Sheet): SheetController {
    return new SheetController(sheet)
  }

  /** The JSON text of one sheet. */
  serializeSheet(sheet: Sheet): string {
    return [...new WorkbookSerializer(this.#workbook).getWorksheetGenerator(sheet)].join('')
  }
}
