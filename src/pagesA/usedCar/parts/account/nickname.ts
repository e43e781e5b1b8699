/** The reason why a name is invalid for a profile or store, or an empty text. */
export function findNameError(name: string): string {
  if (name.length < 2) return '昵称长度不能少于2个字符'
  if (name.length > 24) return '昵称长度不能超过24个字符'
  return /[@<>/]/.test(name) ? '昵称不能包含@、<、>、/等无效字符' : ''
}
