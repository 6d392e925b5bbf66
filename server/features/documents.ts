import { documentSet } from '@/features/documents/api'
import { answer } from '../frame'
import { documentSets } from '../world/documents'

answer(documentSet, ({ type }) => ({ response_data: { lists: documentSets[type] ?? [] } }))
