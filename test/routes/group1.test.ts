import { testRouteGroup } from './testRouteGroup'

testRouteGroup(1)
