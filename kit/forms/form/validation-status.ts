import { defineComponent, type PropType } from 'vue'
import type { ValidateStatus } from './validation.ts'

/** What a form item says of its control: what the newest validation has found, or its owner has set since. */
export const validationStatus = defineComponent({
  props: {
    /** A message shown as if validation had failed. */
    help: String,
    validateStatus: String as PropType<ValidateStatus>,
  },
  data() {
    return {
      innerValidateStatus: this.validateStatus ?? ('' as ValidateStatus),
      validateMessage: this.help ?? '',
      /** Only the newest run may say how the field stands; an older one can end after it. */
      newestRun: 0,
    }
  },
  watch: {
    help(help?: string) {
      this.setStatus(help ? 'error' : '', help ?? '')
    },
    validateStatus(status?: ValidateStatus) {
      this.setStatus(status ?? '')
    },
  },
  methods: {
    /** Begins a validation, and gives what is to be called with its result. */
    startRun(): (status: ValidateStatus, message: string) => void {
      this.setStatus('')
      const run = this.newestRun
      return (status, message) => {
        if (run !== this.newestRun) return
        this.innerValidateStatus = status
        this.validateMessage = message
      }
    },
    /** A validation that is still under way then no longer counts. Without a message, the last one stays. */
    setStatus(status: ValidateStatus, message?: string): void {
      this.newestRun += 1
      this.innerValidateStatus = status
      if (message !== undefined) this.validateMessage = message
    },
    setInvalid(message?: string, status: ValidateStatus = 'error'): void {
      this.setStatus(status, message)
    },
    resetInvalid(): void {
      this.setStatus('', '')
    },
  },
})
