import { PageViewHandler } from '#om/framework/handlers/page-view-handler.ts'
import { PasswordValidator } from '#om/framework/password/password-validator.ts'
