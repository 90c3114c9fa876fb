import { reactive, ref } from 'vue'
import { type PagedList, useWholeList } from '@/components/paged-list/use-paged-list'
import { toast } from '@/platform/overlay'
import { askCommentTypes, type CommentType } from './comments'

export interface CommentTypes {
  /** The kind that is shown. */
  readonly kind: 0 | 1
  readonly list: PagedList<CommentType>
  show(kind: 0 | 1): Promise<boolean>
}

/** The comments of one kind at a time; `list.reload` brings them. */
export function useCommentTypes(first: 0 | 1 = 1): CommentTypes {
  const kind = ref(first)
  const list = useWholeList<CommentType>(() => askCommentTypes(kind.value), {
    of: () => kind.value,
    failed: toast,
  })

  function show(wanted: 0 | 1) {
    kind.value = wanted
    return list.reload()
  }

  return reactive({ kind, list, show }) as CommentTypes
}
