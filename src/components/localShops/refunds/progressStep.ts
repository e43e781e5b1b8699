export interface ProgressStep {
  picture: string
  title: string
  note: string
  /** Still to come. */
  isPending?: boolean
}
